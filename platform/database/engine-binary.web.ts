import address from "@journeyapps/wa-sqlite/dist/mc-wa-sqlite-async.wasm";
import { noteFileOfWorker } from "@/platform/page/offline-files";

/** A module can be handed on from one thread to another. Without one the page compiles for itself. */
const COMPILER = "onmessage = ({ data }) => WebAssembly.compileStreaming(fetch(data)).then(postMessage, () => postMessage(null))";

/**
 * Where the browser keeps the application, its first screen will read the saved copy: the engine's megabytes are then compiled
 * beside that screen's own work, from the start.
 */
const early = navigator.serviceWorker?.controller ? compileAside() : null;
noteFileOfWorker(address);

function compileAside(): Promise<WebAssembly.Module | null> {
  const script = URL.createObjectURL(new Blob([COMPILER], { type: "text/javascript" }));
  const worker = new Worker(script);
  const compiled = new Promise<WebAssembly.Module | null>((resolve) => {
    worker.onmessage = ({ data }) => resolve(data);
    worker.onmessageerror = worker.onerror = () => resolve(null);
  });
  worker.postMessage(new URL(address, location.href).href);
  return compiled.finally(() => {
    worker.terminate();
    URL.revokeObjectURL(script);
  });
}

type Options = {
  locateFile: () => string;
  instantiateWasm?: (imports: WebAssembly.Imports, receive: (instance: WebAssembly.Instance, module: WebAssembly.Module) => void) => void;
};

/** Starts the engine's module, which fetches and compiles its binary itself unless that is done. */
export async function startModule<Module>(factory: (options: Options) => Promise<Module>): Promise<Module> {
  const compiled = await early;
  if (!compiled) return factory({ locateFile: () => address });
  return new Promise((resolve, reject) => {
    const instantiateWasm: Options["instantiateWasm"] = (imports, receive) => {
      WebAssembly.instantiate(compiled, imports).then((instance) => receive(instance, compiled), reject);
    };
    factory({ locateFile: () => address, instantiateWasm }).then(resolve, reject);
  });
}
