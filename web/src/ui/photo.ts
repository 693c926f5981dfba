function toJpeg(picture: CanvasImageSource, width: number, height: number, quality: number): Promise<Blob | null> {
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(width);
  canvas.height = Math.round(height);
  const context = canvas.getContext('2d');
  if (!context) return Promise.resolve(null);
  // JPEG has no transparency: a logo's clear background would turn black.
  context.fillStyle = '#FFFFFF';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality));
}

export const captureFrame = (video: HTMLVideoElement) => toJpeg(video, video.videoWidth, video.videoHeight, 0.9);

/** Shrinks a picture for uploading. One that the browser cannot decode is given back as it is. */
export async function downscalePhoto(photo: Blob, longestSide = 1600): Promise<Blob> {
  let image: ImageBitmap | undefined;
  try {
    image = await createImageBitmap(photo);
    const scale = Math.min(1, longestSide / Math.max(image.width, image.height));
    return (await toJpeg(image, image.width * scale, image.height * scale, 0.85)) ?? photo;
  } catch {
    return photo;
  } finally {
    image?.close();
  }
}
