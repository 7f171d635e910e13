/** For the browser's forms. */
export function blobToBase64(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.addEventListener("error", () => reject(reader.error));
    reader.addEventListener("load", () => {
      // The base64 begins after the first comma: "data:image/png;base64,YQ==" gives "YQ==".
      // Without a comma, -1 + 1 keeps the whole text.
      const address = typeof reader.result === "string" ? reader.result : "";
      resolve(address.slice(address.indexOf(",") + 1));
    });
    reader.readAsDataURL(blob);
  });
}
