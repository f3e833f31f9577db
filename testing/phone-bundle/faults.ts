import { Session } from "node:inspector";

/** What only a mistake in the code throws: a name that does not exist, or a native module that the phone lacks. */
const FAULT = /^(TypeError|ReferenceError)|Cannot find native module|TurboModuleRegistry|linked all the native dependencies/;

/**
 * Packages find out in this way where they run, React what its components are called, and the sign-in library whether there are
 * other tabs to tell.
 */
const EXPECTED = /'ExpoGo'|DetermineComponentFrameRoot|WindowBroadcastChannel/;

/** Hears of such an error of this code when it is thrown: the application may catch it and tell its user of something else. */
export function hearFaults(file: string, tell: (fault: string) => void): void {
  const session = new Session();
  session.connect();
  session.on("Debugger.paused", ({ params }) => {
    const { description = "" } = params.data as { description?: string };
    if (FAULT.test(description) && !EXPECTED.test(description) && description.includes(file)) tell(description);
  });
  session.post("Debugger.enable");
  session.post("Debugger.setPauseOnExceptions", { state: "all" });
}
