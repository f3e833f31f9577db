/** Enough for the largest place that shows a photo, and far below what an upload may weigh. */
const LARGEST_SIDE = 800;

/** Lets a photo be taken or chosen, whichever the browser offers; gives its middle square as a base64 JPEG, or null. */
export async function pickSquarePhoto(): Promise<string | null> {
  const file = await chooseImage();
  if (!file) return null;
  const image = await createImageBitmap(file);
  const side = Math.min(image.width, image.height);
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = Math.min(side, LARGEST_SIDE);
  const [left, top] = [(image.width - side) / 2, (image.height - side) / 2];
  canvas.getContext("2d")?.drawImage(image, left, top, side, side, 0, 0, canvas.width, canvas.height);
  image.close();
  const address = canvas.toDataURL("image/jpeg", 0.5);
  return address.slice(address.indexOf(",") + 1);
}

/** A browser keeps none. */
export async function readLeftPhoto(): Promise<string | null> {
  return null;
}

function chooseImage(): Promise<File | null> {
  const input = document.createElement("input");
  input.type = "file";
  input.accept = "image/*";
  return new Promise((resolve) => {
    input.onchange = () => resolve(input.files?.[0] ?? null);
    input.oncancel = () => resolve(null);
    input.click();
  });
}
