import { ensureWebBuild } from "../scripts/web-build";

/** The journeys use the bundle with the developers' gallery, which the production bundle leaves out. */
export default function buildApplication(): void {
  ensureWebBuild({ withGallery: true, outputName: "web-with-gallery" });
}
