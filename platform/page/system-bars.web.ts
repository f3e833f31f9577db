type Bar = { style: "light" | "dark" };

/** A page has no system bars. */
export function StatusBar(_bar: Bar): null {
  return null;
}

export function NavigationBar(_bar: Bar): null {
  return null;
}
