import { fake } from "../device.ts";

/** What the image library keeps of the pictures that it has shown lies in this folder. */
export const pictureFolder = "/cache/image_manager_disk_cache";

export const pictures = fake((device) => {
  device.expoModule("ExpoImage", {
    async clearDiskCache() {
      const disk = device.setup.storage.files;
      for (const path of disk.keys()) if (path.startsWith(pictureFolder)) disk.delete(path);
      return true;
    },
  });
});
