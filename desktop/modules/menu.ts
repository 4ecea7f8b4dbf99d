/*
 * Gives the window its keys for quitting and minimising, and shows a menu at the pointer that
 * suits what was clicked. The menus are fixed lists of entries.
 */
import { app, logger } from '../environment.ts';
import type { ModuleEntry } from './ModuleContext.ts';

const UNDO = { role: 'undo', label: 'Undo', keys: 'Ctrl+Z' };
const REDO = { role: 'redo', label: 'Redo', keys: 'Ctrl+Shift+Z' };
const CUT = { role: 'cut', label: 'Cut', keys: 'Ctrl+X' };
const COPY = { role: 'copy', label: 'Copy', keys: 'Ctrl+C' };
const PASTE = { role: 'paste', label: 'Paste', keys: 'Ctrl+V' };
const SELECT_ALL = { role: 'selectAll', label: 'Select All', keys: 'Ctrl+A' };

/**
 * Without the const assertion the separator would widen to any string in the array's type.
 */
const EDITABLE_MENU = [UNDO, REDO, 'separator' as const, CUT, COPY, PASTE, 'separator' as const, SELECT_ALL];
const TEXT_MENU = [COPY, 'separator' as const, SELECT_ALL];

const enter: ModuleEntry = ({ mainWindow }) => {
  // The menu bar is hidden, so its entries are keys; the browser has those for editing, reloading and zooming.
  mainWindow.setKeys({ 'Ctrl+Q': 'quit', 'Ctrl+M': 'minimize' });
  mainWindow.on('quit', () => void app.quit());

  mainWindow.on('context-menu', ({ isEditable, hasSelection, x, y }) => {
    // An array gives three log lines, each with its own prefix.
    logger.debug('menu', [
      'Context menu:',
      `- Editable: ${isEditable ? 'Yes' : 'No'}`,
      `- Text Selected: ${hasSelection ? 'Yes' : 'No'}`,
    ]);
    // A selection inside an editable field gets the fuller menu; with neither, no menu appears.
    if (isEditable) mainWindow.showMenu(EDITABLE_MENU, x, y);
    else if (hasSelection) mainWindow.showMenu(TEXT_MENU, x, y);
  });
};

export default enter;
