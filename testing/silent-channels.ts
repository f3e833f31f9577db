const { BroadcastChannel: Channel } = globalThis;

/** Browsers close the channels of a tab that has gone; Node would wait for them, and no test end. */
globalThis.BroadcastChannel = class extends Channel {
  constructor(name: string) {
    super(name);
    if ("unref" in this && typeof this.unref === "function") this.unref();
  }
};
