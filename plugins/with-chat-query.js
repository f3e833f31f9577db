const { withAndroidManifest } = require("expo/config-plugins");

/** Android shows other applications only to those that name them: without this the chat application is never found. */
module.exports = (config) =>
  withAndroidManifest(config, (modified) => {
    const manifest = modified.modResults.manifest;
    const [queries = {}] = manifest.queries ?? [];
    const chat = { action: [{ $: { "android:name": "android.intent.action.VIEW" } }], data: [{ $: { "android:scheme": "whatsapp" } }] };
    manifest.queries = [{ ...queries, intent: [...(queries.intent ?? []), chat] }];
    return modified;
  });
