import { RootIndex } from "@/features/start/root-index";

/** A link that leads nowhere, for example an old one, opens the application as if there were none. */
export default function UnknownRoute() {
  return <RootIndex />;
}
