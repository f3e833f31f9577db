import type { ComponentProps, ReactNode } from "react";
import { useLongestWord } from "@/ui/text/text-scale";
import { ThemedText } from "@/ui/text/themed-text";
import { Share, WrapRow } from "./wrap-row";

type HeadingRowProps = Pick<ComponentProps<typeof WrapRow>, "gap" | "style"> & {
  kind: "title" | "heading";
  text: string;
  level?: 1 | 2;
  nativeID?: string;
  icon?: ReactNode;
  /** The controls at its right. */
  children?: ReactNode;
};

/** A heading with what stands beside it, or below it where its longest word needs the line. */
export function HeadingRow({ kind, text, level, nativeID, icon, children, ...row }: HeadingRowProps) {
  const longestWord = useLongestWord(kind, text);
  return (
    <WrapRow align="center" {...row}>
      {icon}
      {/* A single word is measured as it is drawn. */}
      <Share style={{ flexBasis: /[\s-]/.test(text) ? longestWord : "auto" }}>
        <ThemedText kind={kind} nativeID={nativeID} role={level && "heading"} aria-level={level}>
          {text}
        </ThemedText>
      </Share>
      {children}
    </WrapRow>
  );
}
