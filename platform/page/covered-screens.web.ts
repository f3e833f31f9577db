import { addPageStyle } from "./page-style";

/**
 * The router makes covered screens inert and takes their boxes away, and with these the place in every list. They keep the
 * boxes here: hidden, they cost no painting, and no search of the page finds their texts.
 */
export function hideCoveredScreens(): void {
  addPageStyle("covered", "[inert] { visibility: hidden; display: flex !important; }");
}
