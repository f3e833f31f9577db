/*
 * Maps the path of a request to a file below the root, or to index.html, and answers with its
 * bytes. A path is decoded first, then checked for names the file system cannot take, then looked
 * up. Loaded files stay in memory by their full path, plain and gzipped, until size or
 * modification time changes. The disk is read synchronously.
 */
import { readFileSync, statSync } from "node:fs";
import { extname, join, normalize } from "node:path";
import { gzipSync } from "node:zlib";

const TYPES: Readonly<Record<string, string>> = {
  ".css": "text/css; charset=utf-8",
  ".html": "text/html; charset=utf-8",
  ".ico": "image/x-icon",
  ".jpg": "image/jpeg",
  ".js": "text/javascript; charset=utf-8",
  ".json": "application/json",
  ".map": "application/json",
  ".png": "image/png",
  ".svg": "image/svg+xml",
  ".ttf": "font/ttf",
  ".txt": "text/plain; charset=utf-8",
  ".wasm": "application/wasm",
  ".webp": "image/webp",
  ".woff2": "font/woff2",
};
/**
 * These formats are compressed in themselves, so gzip would cost time and gain next to nothing.
 */
const COMPRESSED_BEFORE = new Set([".jpg", ".png", ".webp", ".woff2"]);

type WebFile = { type: string; etag: string; plain: Buffer<ArrayBuffer>; compressed: Buffer<ArrayBuffer> | null };

/**
 * Serves the application's browser build. Every other address opens the application too, so that a reload or a typed
 * address reaches any screen.
 */
export function serveWebFiles(root: string): (request: Request) => Response {
  const loaded = new Map<string, WebFile>();

  const fileAt = (path: string): WebFile | null => {
    // The path starts with a slash, so normalizing drops steps above it: "/../secret.txt" becomes
    // "/secret.txt" and is looked for inside the root.
    const file = join(root, normalize(path));
    const stats = file.startsWith(root) ? statSync(file, { throwIfNoEntry: false }) : undefined;
    if (!stats?.isFile()) return null;
    // Built from size and time in base 36, without reading the file: 3500 bytes begin with "2p8".
    const etag = `"${stats.size.toString(36)}-${Math.floor(stats.mtimeMs).toString(36)}"`;
    // The file's state is asked for on every request, but reading and compressing happen again
    // only when the tag differs. A rebuilt file is thus picked up without a restart.
    const known = loaded.get(file);
    if (known?.etag === etag) return known;
    const plain = readFileSync(file);
    const extension = extname(file);
    const compressed = COMPRESSED_BEFORE.has(extension) ? null : gzipSync(plain);
    const read = { type: TYPES[extension] ?? "application/octet-stream", etag, plain, compressed };
    loaded.set(file, read);
    return read;
  };

  return (request) => {
    const path = pathOf(request.url);
    const isBuildPart = path.startsWith("/_expo/");
    // "/" is a folder and not a file, so it falls through to the page like any unknown address. A
    // missing build part gives 404 instead, and an impossible path never reaches the disk.
    const file = isPossible(path) ? (fileAt(path) ?? (isBuildPart ? null : fileAt("/index.html"))) : null;
    if (!file) return new Response("Not found", { status: 404 });

    // One address has two possible bodies, so caches must keep them apart by the accepted
    // encoding. The headers are built before the check of the tag so that a 304 carries them too.
    const headers = new Headers({
      "content-type": file.type,
      etag: file.etag,
      vary: "accept-encoding",
      // The names of these files change with their content.
      "cache-control": isBuildPart ? "public, max-age=31536000, immutable" : "no-cache",
    });
    if (request.headers.get("if-none-match") === file.etag) return new Response(null, { status: 304, headers });
    const compressed = request.headers.get("accept-encoding")?.includes("gzip") ? file.compressed : null;
    if (compressed) headers.set("content-encoding", "gzip");
    return new Response(request.method === "HEAD" ? null : (compressed ?? file.plain), { headers });
  };
}

/** The system fails on the names of other files instead of finding none. */
function isPossible(path: string): boolean {
  // The limit counts bytes, not characters: 128 letters "é" take 256 bytes and are too long.
  return path.length < 2000 && !path.includes("\0") && path.split("/").every((name) => Buffer.byteLength(name) < 256);
}

function pathOf(url: string): string {
  try {
    // Decoding throws on a stray percent sign, as in "/%", and such an address then opens the
    // application.
    return decodeURIComponent(new URL(url).pathname);
  } catch {
    return "/";
  }
}
