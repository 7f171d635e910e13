import { fake } from "../device.ts";
import { files } from "./files.ts";

interface Choice {
  name: string;
  mimeType: string;
  content: string | Uint8Array;
  width?: number;
  height?: number;
}

/** What the person chooses in the next picker. With nothing chosen, they cancel it. */
export const pickers = fake((device) => {
  const state = {
    next: new Array<Choice>(),
    allowsCamera: true,
    /** The app is killed while the camera is open, which leaves the photo's file and no result. */
    outlivesApp: false,
    scaled: new Array<object>(),
  };
  const disk = () => files.of({ device });

  function pick(folder: string, nameField: string) {
    const assets = state.next.splice(0).map(({ name, content, ...rest }) => ({
      ...rest,
      [nameField]: name,
      uri: disk().put(`/cache/${folder}/${crypto.randomUUID()}`, content),
    }));
    const result =
      assets.length > 0 ? { canceled: false, assets } : { canceled: true, assets: null };
    return state.outlivesApp ? new Promise(() => {}) : device.soon(result);
  }

  device.expoModule("ExpoDocumentPicker", {
    getDocumentAsync: () => pick("DocumentPicker", "name"),
  });
  device.expoModule("ExponentImagePicker", {
    launchImageLibraryAsync: () => pick("ImagePicker", "fileName"),
    launchCameraAsync: () => pick("ImagePicker", "fileName"),
    getPendingResultAsync: () => device.soon(null),
    requestCameraPermissionsAsync: () => device.soon({ granted: state.allowsCamera }),
  });

  /** Both the context and the image that it renders. It copies the bytes as they are. */
  class Manipulation extends device.SharedObject {
    uri = "";
    size = {};
    resize(size: object) {
      this.size = { ...size };
      return this;
    }
    renderAsync() {
      return Promise.resolve(this);
    }
    saveAsync(options: object) {
      state.scaled.push({ ...this.size, ...options });
      const uri = disk().put(
        `/cache/ImageManipulator/${crypto.randomUUID()}`,
        disk().read(this.uri),
      );
      return device.own(device.soon({ uri }));
    }
  }
  device.expoModule("ExpoImageManipulator", {
    manipulate: (uri: string) => Object.assign(new Manipulation(), { uri }),
  });

  // Knows PNG alone, whose header holds the size.
  device.nativeModule("ImageLoader", {
    async getSize(uri: string) {
      const bytes = disk().read(uri);
      return { width: bytes.readUInt32BE(16), height: bytes.readUInt32BE(20) };
    },
  });
  return state;
});
