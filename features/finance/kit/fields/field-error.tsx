import { StatusLine } from "@/ui/blocks/status-line";

/** What keeps a form from being sent. */
export function FieldError({ message }: { message: string }) {
  return <StatusLine tone="danger" message={message} />;
}
