import type { NestedMessage } from '@orvel/content';
import { type ChangeEvent, type DragEvent, type MouseEvent, useRef, useState } from 'react';

export interface DropZoneOptions {
  /** Extensions and media types, parted by commas. Only the extensions are checked. */
  accept?: string;
  onSelect(file: File, setError: (error?: NestedMessage) => void): unknown;
}

const isAccepted = ({ name }: File, accept = '') => {
  const extensions = accept
    .split(',')
    .map((part) => part.trim().toLowerCase())
    .filter((part) => part.startsWith('.'));
  return !extensions.length || extensions.some((extension) => name.toLowerCase().endsWith(extension));
};

/** Takes one file that is dropped on an element, or chosen after a click on it. */
export const useDropZone = ({ accept, onSelect }: DropZoneOptions) => {
  const input = useRef<HTMLInputElement>(null);
  const [error, setError] = useState<NestedMessage>();
  const [filename, setFilename] = useState<string>();
  const [isDragging, setIsDragging] = useState(false);

  const select = (file?: File) => {
    setFilename(file?.name);
    if (!file) return setError({ id: 'TR_DROPZONE_ERROR_EMPTY' });
    if (!isAccepted(file, accept)) return setError({ id: 'TR_DROPZONE_ERROR_FILETYPE' });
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
