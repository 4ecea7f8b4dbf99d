/*
 * Shows the camera's picture and looks for a QR code in it at a fixed interval. The effect starts
 * the camera and the timer at mount and stops both at unmount; what happens with a text or an
 * error is left to the callbacks.
 */
import decodeQR from 'qr/decode.js';
import { useEffect, useEffectEvent, useRef } from 'react';
import styles from './dialogs.module.css';

interface Props {
  /**
   * Hides the picture only; the camera and the scanning go on.
   */
  isHidden: boolean;
  onLoad(): void;
  onError(error: Error): void;
  onScan(text: string): void;
}

/**
 * In milliseconds, so two frames a second are read.
 */
const SCAN_INTERVAL = 500;

const readFrame = (video: HTMLVideoElement): string | undefined => {
  const { videoWidth: width, videoHeight: height } = video;
  // The width is 0 until the video's metadata has arrived, and a canvas of that size would give no
  // pixels to read.
  const canvas = width
    ? new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })
    : null;
  if (!canvas) return undefined;
  canvas.drawImage(video, 0, 0);
  try {
    return decodeQR({ width, height, data: canvas.getImageData(0, 0, width, height).data });
  } catch {
    // No code in this frame.
    return undefined;
  }
};

/** The camera's picture. The camera runs for as long as this is mounted. */
export const QrReader = ({ isHidden, onLoad, onError, onScan }: Props) => {
  const video = useRef<HTMLVideoElement>(null);
  // Effect events call the latest callbacks, so the effect needs no dependencies and a new render
  // doesn't restart the camera.
  const fail = useEffectEvent(onError);
  const scan = useEffectEvent(() => {
    const text = video.current && readFrame(video.current);
    if (text) onScan(text);
  });

  useEffect(() => {
    const element = video.current!;
    const timer = setInterval(() => scan(), SCAN_INTERVAL);
    const camera = (async () => {
      // Inside the async function, a missing mediaDevices also becomes a rejection and reaches
      // onError.
      element.srcObject = await navigator.mediaDevices.getUserMedia({ video: { facingMode: 'environment' } });
      return element.srcObject;
    })().catch((error: Error) => void fail(error));
    return () => {
      clearInterval(timer);
      // Also a camera that the user allows only after closing.
      void camera.then((stream) => {
        // After a failure there is no stream, hence the empty list.
        for (const track of stream?.getTracks() ?? []) track.stop();
      });
    };
  }, []);

  return (
    <video
      ref={video}
      className={styles.camera}
      hidden={isHidden}
      autoPlay
      muted
      playsInline
      onLoadedData={onLoad}
    />
  );
};
