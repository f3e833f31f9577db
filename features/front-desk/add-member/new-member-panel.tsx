import { type ComponentProps, useEffect, useRef } from "react";
import { type HostInstance, type TextInputInstance, View } from "react-native";
import { Panel } from "@/ui/blocks/panel";
import { useReveal } from "@/ui/blocks/pinned-bar";
import { Field } from "@/ui/forms/field";
import type { MemberCreateErrors } from "./create-rules";
import type { TypedField } from "./use-new-member";

/** In the order in which they stand. None has a limit: the end of a long text would be cut off unseen, so it is refused instead. */
const FIELDS: Record<TypedField, Partial<ComponentProps<typeof Field>> & { label: string }> = {
  displayName: { label: "Member name (required)" },
  memberNumber: { label: "Member number (optional)", plainDigits: true },
  phone: { label: "Mobile number (optional)", keyboardType: "phone-pad" },
  email: { label: "Email (optional)", keyboardType: "email-address" },
};
const NAMES = Object.keys(FIELDS) as TypedField[];

type NewMemberPanelProps = {
  typed: Record<TypedField, string>;
  errors: MemberCreateErrors;
  disabled: boolean;
  onType: (field: TypedField, text: string) => void;
  onSubmit: () => void;
};

/** What is typed about a new member. Enter leads from field to field and saves from the last one. */
export function NewMemberPanel({ typed, errors, disabled, onType, onSubmit }: NewMemberPanelProps) {
  const inputs = useRef<Partial<Record<TypedField, TextInputInstance | null>>>({});
  const rows = useRef<Partial<Record<TypedField, HostInstance | null>>>({});
  const reveal = useReveal();
  useEffect(() => {
    const faulty = NAMES.find((name) => errors[name]);
    if (!faulty) return;
    // The focus alone would bring the input into view without its label and its error.
    inputs.current[faulty]?.focus();
    reveal(rows.current[faulty] ?? null);
  }, [errors, reveal]);

  return (
    <Panel title="New member">
      {NAMES.map((name, index) => {
        const { label, ...input } = FIELDS[name];
        const next = NAMES[index + 1];
        return (
          <View
            key={name}
            ref={(row) => {
              rows.current[name] = row;
            }}
          >
            <Field
              {...input}
              ref={(field) => {
                inputs.current[name] = field;
              }}
              label={label}
              placeholder={label}
              editable={!disabled}
              value={typed[name]}
              onChangeText={(text) => onType(name, text)}
              error={errors[name]}
              returnKeyType={next ? "next" : "done"}
              submitBehavior={next ? "submit" : "blurAndSubmit"}
              onSubmitEditing={next ? () => inputs.current[next]?.focus() : onSubmit}
            />
          </View>
        );
      })}
    </Panel>
  );
}
