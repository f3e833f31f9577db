/** What is ticked after a tap on `value`. */
export function toggled<Value>(ticked: readonly Value[], value: Value): Value[] {
  return ticked.includes(value) ? ticked.filter((other) => other !== value) : [...ticked, value];
}
