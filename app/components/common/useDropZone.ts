import type { NestedMessage } from '@orvel/content';
import { type ChangeEvent, type DragEvent, type MouseEvent, useRef, useState } from 'react';

export interface DropZoneOptions {
  /** Extensions and media types, parted by commas. Only the extensions are checked. */
  accept?: string;
  onSelect(file: File, setError: (error?: NestedMessage) => void): unknown;
  /** What was chosen is no file of these kinds. */
  onReject?(): void;
}

const isAccepted = ({ name }: File, accept = '') => {
  const extensions = accept
    .split(',')
    .map((part) => part.trim().toLowerCase())
    .filter((part) => part.startsWith('.'));
  return !extensions.length || extensions.some((extension) => name.toLowerCase().endsWith(extension));
};

/** Takes one file that is dropped on an element, or chosen after a click on it. */
export const useDropZone = ({ accept, onSelect, onReject }: DropZoneOptions) => {
  const input = useRef<HTMLInputElement>(null);
  const [error, setError] = useState<NestedMessage>();
  const [filename, setFilename] = useState<string>();
  const [isDragging, setIsDragging] = useState(false);

  const select = (file?: File) => {
    setFilename(file?.name);
    if (!file || !isAccepted(file, accept)) {
      setError({ id: file ? 'TR_DROPZONE_ERROR_FILETYPE' : 'TR_DROPZONE_ERROR_EMPTY' });
      return onReject?.();
    }
    setError(undefined);
    onSelect(file, setError);
  };

  const getWrapperProps = () => ({
    onClick: () => {
      if (!input.current) return;
      // Otherwise the same file again would be no change.
      input.current.value = '';
      input.current.click();
    },
    onDragEnter: () => setIsDragging(true),
    onDragOver: (event: DragEvent) => event.preventDefault(),
    onDragLeave: () => setIsDragging(false),
    onDrop: (event: DragEvent) => {
      event.preventDefault();
      setIsDragging(false);
      select(event.dataTransfer.files[0]);
    },
  });

  const getInputProps = () => ({
    ref: input,
    type: 'file',
    accept,
    hidden: true,
    onClick: (event: MouseEvent) => event.stopPropagation(),
    onChange: (event: ChangeEvent<HTMLInputElement>) => select(event.target.files?.[0]),
  });

  return { error, filename, isDragging, getWrapperProps, getInputProps };
};
