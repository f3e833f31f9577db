import { File, Paths } from "expo-file-system";
import { pickSquarePhoto } from "./photo-picker";

/** The copies that the phone's modules make of a photo, each in its own folder. */
const mockCopy = (...place: string[]) => {
  const copy = new File(Paths.cache, ...place);
  copy.create({ intermediates: true, overwrite: true });
  return copy.uri;
};
let mockScaling: () => Promise<unknown>;

jest.mock("expo-image-picker", () => ({
  requestCameraPermissionsAsync: async () => ({ granted: false }),
  launchImageLibraryAsync: async () => {
    mockCopy("..", "..", "tmp", "original.HEIC");
    return { assets: [{ uri: mockCopy("ImagePicker", "cut.png") }] };
  },
}));
jest.mock("expo-image-manipulator", () => ({
  SaveFormat: { JPEG: "jpeg" },
  ImageManipulator: { manipulate: () => ({ renderAsync: () => mockScaling(), release: () => undefined }) },
}));

test.each([
  {
    rule: "a photo that is handed on",
    scaling: async () => ({ saveAsync: async () => ({ base64: "photo", uri: mockCopy("ImageManipulator", "small.jpg") }), release() {} }),
    photo: "photo",
  },
  { rule: "a photo that cannot be read", scaling: () => Promise.reject(new Error("no picture")), photo: "failed" },
])("$rule leaves no copy on the phone, and other files stay", async ({ scaling, photo }) => {
  mockScaling = scaling;
  const others = [mockCopy("tovrek-report.csv"), mockCopy("..", "..", "tmp", "download.part")];
  expect(await pickSquarePhoto().catch(() => "failed")).toBe(photo);
  const copies = ["ImagePicker/cut.png", "ImageManipulator/small.jpg", "../../tmp/original.HEIC"].map((name) => new File(Paths.cache, name));
  expect(copies.filter(({ exists }) => exists)).toEqual([]);
  expect(others.map((uri) => new File(uri).exists)).toEqual([true, true]);
});
