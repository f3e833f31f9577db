const { withAppDelegate } = require("expo/config-plugins");

const START = "    let delegate = ReactNativeDelegate()\n";

/** Puts Swift lines in front of the iOS application's start; `purpose` says what is lost where they find no place. */
module.exports = (config, { lines, purpose }) =>
  withAppDelegate(config, (modified) => {
    const { contents } = modified.modResults;
    if (!contents.includes(START)) throw new Error(`The application's start has another form: ${purpose}.`);
    if (!contents.includes(lines)) modified.modResults.contents = contents.replace(START, () => lines + START);
    return modified;
  });
