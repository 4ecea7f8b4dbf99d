import './theme/fonts.css';
import './theme/base.css';
import './theme/installStyles.ts';

export { Button, type ButtonProps } from './buttons/Button.tsx';
export { ButtonPin } from './buttons/ButtonPin.tsx';
export { HoverAnimation } from './buttons/HoverAnimation.tsx';
export { Loader } from './buttons/Loader.tsx';
export { Timerange, type TimerangeProps } from './dates/Timerange.tsx';
export { Checkbox } from './fields/Checkbox.tsx';
export { Input, type InputProps } from './fields/Input.tsx';
export { RadioButton } from './fields/RadioButton.tsx';
export {
  Select,
  type SelectComponents,
  type SelectGroup,
  type SelectOption,
  type SelectOptionProps,
  type SelectProps,
} from './fields/Select.tsx';
export { SelectBar } from './fields/SelectBar.tsx';
export { Switch } from './fields/Switch.tsx';
export { Textarea, type TextareaProps } from './fields/Textarea.tsx';
export { ConfirmOnDevice } from './overlays/ConfirmOnDevice.tsx';
export { Dropdown, type DropdownHandle, type DropdownProps } from './overlays/Dropdown.tsx';
export type { DropdownGroup, DropdownOption } from './overlays/DropdownMenu.tsx';
export { type FourLengths, Modal, type ModalProps } from './overlays/Modal.tsx';
export { Tooltip, type TooltipProps } from './overlays/Tooltip.tsx';
export { BrenikLogo } from './pictures/BrenikLogo.tsx';
export type { CoinSymbol } from './pictures/COINS.ts';
export { CoinLogo } from './pictures/CoinLogo.tsx';
export { DeviceImage } from './pictures/DeviceImage.tsx';
export { Flag } from './pictures/Flag.tsx';
export type { IconName } from './pictures/ICONS.ts';
export { Icon, type IconProps } from './pictures/Icon.tsx';
export { Box } from './text/Box.tsx';
export { Card } from './text/Card.tsx';
export { Fade } from './text/Fade.tsx';
export { H1, H2, H3 } from './text/Headings.tsx';
export { Link, type LinkProps } from './text/Link.tsx';
export { P } from './text/P.tsx';
export { SecurityCard } from './text/SecurityCard.tsx';
export { Truncate } from './text/Truncate.tsx';
export { Warning } from './text/Warning.tsx';
export { animations } from './theme/animations.ts';
export type { InputState } from './theme/getStateColor.ts';
export { KEYBOARD_CODE } from './theme/KEYBOARD_CODE.ts';
export { type Names, NamesContext } from './theme/NamesContext.ts';
export { colors, THEME, type ThemePalette } from './theme/THEME.ts';
export { ThemeContext, ThemeProvider, useTheme } from './theme/ThemeContext.tsx';
export { variables } from './theme/variables.ts';
