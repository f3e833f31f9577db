import { Image } from "expo-image";
import { StyleSheet } from "react-native";

type CachedImageProps = { url: string; cacheKey?: string; onError: () => void };

/** Fills its parent with a picture, which is kept in memory under the key although its address changes. */
export function CachedImage({ url, cacheKey, onError }: CachedImageProps) {
  return <Image source={{ uri: url, cacheKey }} cachePolicy="memory" contentFit="cover" style={StyleSheet.absoluteFill} onError={onError} />;
}
