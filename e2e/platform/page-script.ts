/*
 * Puts the platform adapters on one window object, so that tests running outside the browser can
 * call them through the page. Only plain values can cross that border; rules are therefore handed
 * out by name and looked up here again, and open databases stay in the page. The object is set as
 * the last step, so its presence means that everything is ready.
 */
import { createElement } from "react";
import { AppRegistry } from "react-native";
import * as database from "@/platform/database/database";
import { databaseSuite, encryptionSuite, GYM_FILE, openFilledGym } from "@/platform/database/database-suite";
import { isInForeground, subscribeForeground } from "@/platform/device/application-state";
import { pickSquarePhoto } from "@/platform/device/photo-picker";
import { printHtml, printToPdf } from "@/platform/device/print";
import { QrCamera } from "@/platform/device/qr-camera";
import { randomBytes, randomUuid } from "@/platform/device/random";
import { shareFile, writeCacheFile } from "@/platform/device/share-file";
import { readNetworkState, subscribeNetworkState } from "@/platform/network/network-state";
import { announce } from "@/platform/page/announce";
import { showColorScheme } from "@/platform/page/color-scheme";
import { confirmDialog } from "@/platform/page/confirm-dialog";
import { eraseDeletedItems, secureStorage } from "@/platform/storage/secure-storage";

/** Shows the camera until it has read a code. */
function readFirstQrCode(): Promise<string> {
  return new Promise((onRead) => {
    const rootTag = document.createElement("div");
    document.body.append(rootTag);
    // The outer function is the provider that the registry asks for, the inner one the component.
    // The promise's own resolve serves as onRead, so codes after the first change nothing.
    AppRegistry.registerComponent("camera", () => () => createElement(QrCamera, { torch: false, onRead, style: { height: 260 } }));
    AppRegistry.runApplication("camera", { initialProps: {}, rootTag: rootTag as never });
  });
}

/** What the journeys of this folder call in the page. */
const platformPage = {
  databaseRules: [...databaseSuite, ...encryptionSuite].map(({ rule }) => rule),
  async checkDatabaseRule(rule: string) {
    // Removes what an earlier rule left, so that each rule starts without the gym's file.
    for (const name of await database.listDriverDbFiles()) if (name === GYM_FILE) await database.deleteDriverDb(name);
    await [...databaseSuite, ...encryptionSuite].find((candidate) => candidate.rule === rule)?.check(database);
  },
  openFilledGym: () => openFilledGym(database),
  // Closes the database again and returns nothing that would have to leave the page.
  fillGym: async () => (await openFilledGym(database)).close(),
  database,
  secureStorage,
  eraseDeletedItems,
  announce,
  confirmDialog,
  showColorScheme,
  isInForeground,
  subscribeForeground,
  readNetworkState,
  subscribeNetworkState,
  randomBytes,
  randomUuid,
  readFirstQrCode,
  pickSquarePhoto,
  printHtml,
  printToPdf,
  shareFile,
  writeCacheFile,
};

export type PlatformPage = typeof platformPage;

Object.assign(window, { platformPage });
