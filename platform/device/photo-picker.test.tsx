/*
 * Runs the photo picker against a simulated library and image manipulator that leave files behind
 * as they work, then looks at which files still exist. The manipulator draws nothing: its base64
 * text spells out the crop, so one string proves both size and origin.
 */
import { File, Paths } from "expo-file-system";
import { pickSquarePhoto, readLeftPhoto } from "./photo-picker";

/** The copies that the phone's modules make of a photo, each in its own folder. */
const mockCopy = (...place: string[]) => {
  const copy = new File(Paths.cache, ...place);
  copy.create({ intermediates: true, overwrite: true });
  return copy.uri;
};

type Area = { originX: number; originY: number; width: number; height: number };
let mockSaving: (area: Area) => Promise<unknown>;

jest.mock("expo-image-picker", () => ({
  // A refused camera sends `pickSquarePhoto` to the library, the only launcher simulated here.
  requestCameraPermissionsAsync: async () => ({ granted: false }),
  launchImageLibraryAsync: async () => {
    mockCopy("..", "..", "tmp", "original.HEIC");
    return { assets: [{ uri: mockCopy("ImagePicker", "cut.png") }] };
  },
}));
jest.mock("expo-image-manipulator", () => {
  const image = (area: Area) => ({ ...area, saveAsync: () => mockSaving(area), release: () => undefined });
  // Cropping gives a new source that carries the cropped area. For 800 x 600 the side is 600 and
  // the left edge (800 - 600) / 2 = 100, hence "600 x 600 from 100, 0".
  const source = (area: Area) => ({ renderAsync: async () => image(area), crop: source, release: () => undefined });
  return { SaveFormat: { JPEG: "jpeg" }, ImageManipulator: { manipulate: () => source({ originX: 0, originY: 0, width: 800, height: 600 }) } };
});

beforeEach(() => {
  mockSaving = async ({ originX, originY, width, height }) => ({
    base64: `${width} x ${height} from ${originX}, ${originY}`,
    uri: mockCopy("ImageManipulator", "small.jpg"),
  });
});

const copies = () => ["ImagePicker/cut.png", "ImageManipulator/small.jpg", "../../tmp/original.HEIC"].filter((name) => new File(Paths.cache, name).exists);

test.each([
  { rule: "a photo that is handed on", fails: false, photo: "600 x 600 from 100, 0" },
  { rule: "a photo that cannot be read", fails: true, photo: "failed" },
])("$rule leaves no copy on the phone, and other files stay", async ({ fails, photo }) => {
  // Fails at the last step, when the picked files already exist, so only the `finally` can remove
  // them.
  if (fails) mockSaving = () => Promise.reject(new Error("no picture"));
  // Neighbours in the cache and tmp folders, which a clean-up of the whole folder would take
  // along.
  const others = [mockCopy("tovrek-report.csv"), mockCopy("..", "..", "tmp", "download.part")];
  expect(await pickSquarePhoto().catch(() => "failed")).toBe(photo);
  expect(copies()).toEqual([]);
  expect(others.map((uri) => new File(uri).exists)).toEqual([true, true]);
});

test("what the camera took although the application was ended behind it is found, unless nothing was taken", async () => {
  // The file is there but empty, which counts as nothing taken; the text written below makes it a
  // photo.
  mockCopy("ImagePicker", "cut.png");
  expect(await readLeftPhoto()).toBeNull();
  await new File(mockCopy("ImagePicker", "cut.png")).write("face");
  expect(await readLeftPhoto()).toBe("600 x 600 from 100, 0");
  expect(copies()).toEqual([]);
});
