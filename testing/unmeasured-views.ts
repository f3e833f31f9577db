import { View } from "react-native";

/** The renderer of screen tests lays nothing out. */
Object.assign((View as unknown as { prototype: object }).prototype, { getBoundingClientRect: () => ({ top: 0, bottom: 0, height: 0 }) });
