/*
 * Draws the field and button for a new gym name. Each render checks the text against the name in
 * force, and only a passed check lets the checked name through to the save.
 */
import { ActionButton } from "@/ui/blocks/action-button";
import { PinnedBar } from "@/ui/blocks/pinned-bar";
import { StatusLine } from "@/ui/blocks/status-line";
import { Field } from "@/ui/forms/field";
import { validateBusinessName } from "./profile-rules";
import { type ProfileFormProps, useRename } from "./use-profile-saves";

export function RenameForm(props: ProfileFormProps) {
  const { text, setText, current, busy, status, save } = useRename(props);
  // An unchanged name fails too, which keeps the button disabled, but the field shows no error
  // until the text differs.
  const check = validateBusinessName(text, current);
  const submit = () => {
    // The keyboard's submit key also ends up here and knows nothing of the disabled button, so the
    // check is repeated.
    if (check.ok) save(check.name);
  };
  return (
    <>
      <Field
        label="Gym name"
        value={text}
        onChangeText={setText}
        editable={!busy}
        autoCapitalize="words"
        onSubmitEditing={submit}
        hint="Between 1 and 120 characters."
        error={!check.ok && text !== current ? check.error : null}
      />
      <PinnedBar>
        <StatusLine {...status} />
        <ActionButton label={busy ? "Saving…" : "Save name"} disabled={busy || !check.ok} onPress={submit} />
      </PinnedBar>
    </>
  );
}
