import { Image, StyleSheet } from "react-native";

type CachedImageProps = { url: string; onError: () => void };

/** Fills its parent with a picture. The browser keeps its own cache. */
export function CachedImage({ url, onError }: CachedImageProps) {
  return <Image source={{ uri: url }} resizeMode="cover" style={StyleSheet.absoluteFill} onError={onError} />;
}
