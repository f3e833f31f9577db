import { useMemo } from "react";
import { View } from "react-native";
import Svg, { Path } from "react-native-svg";
import { qrLayout, qrMatrix } from "@/ui/documents/qr-layout";

type QrCodeProps = {
  value: string;
  /** Of the side, in pixels. */
  size: number;
  /** What screen readers say of it. */
  label: string;
  darkColor?: string;
  lightColor?: string;
};

/** Black on white in every theme: many scanners do not read an inverted code. */
export function QrCode({ value, size, label, darkColor = "#000000", lightColor = "#FFFFFF" }: QrCodeProps) {
  const plan = useMemo(() => {
    const matrix = qrMatrix(value);
    if (!matrix) return null;
    const { cell, side, padding, runs } = qrLayout(matrix, size);
    // One shape, so that no hairlines show between its rows on screens with broken pixel ratios.
    const dark = runs.map(({ row, start, span }) => `M${padding + start * cell} ${padding + row * cell}h${span * cell}v${cell}h${-span * cell}z`).join("");
    return { side, dark };
  }, [value, size]);
  if (!plan) return null;
  const { side, dark } = plan;
  return (
    <View accessible role="img" aria-label={label} style={{ width: side, height: side, alignSelf: "center", overflow: "hidden", backgroundColor: lightColor }}>
      <Svg width={side} height={side}>
        <Path d={dark} fill={darkColor} />
      </Svg>
    </View>
  );
}
