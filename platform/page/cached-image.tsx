import { Image } from "expo-image";
import { StyleSheet } from "react-native";

type CachedImageProps = { url: string; onError: () => void };

/** Fills its parent with a picture, which is kept in memory under its address. */
export function CachedImage({ url, onError }: CachedImageProps) {
  return <Image source={{ uri: url }} cachePolicy="memory" contentFit="cover" style={StyleSheet.absoluteFill} onError={onError} />;
}
