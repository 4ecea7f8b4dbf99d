/**
 * Holds the English texts about connecting a device, about sessions in other windows and about
 * what to try when the connection fails. The object is spread into `english` and its keys become
 * message ids. Tags such as `<a>` mark the words that the caller wraps, and a translation has to
 * keep them around its own wording, just as it keeps `{version}` or `{error}`. Some ids have
 * identical English texts, yet each is translated on its own, so a change to one doesn't reach the
 * other. The curly apostrophe in some texts never quotes anything in ICU syntax; the straight one
 * does so before a brace or a tag.
 */
export const connection = {
  TR_ACQUIRE_DEVICE: 'Use Vexlon here',
  TR_ACQUIRE_DEVICE_DESCRIPTION:
    'Another app or window is using your Vexlon. If you use it here, the other session ends.',
  TR_ACQUIRE_DEVICE_TITLE: 'Another session is running',
  TR_BRENIK_BRIDGE_DOWNLOAD: 'Vexlon Bridge Download',
  TR_BRENIK_BRIDGE_IS_NOT_RUNNING: 'Vexlon Bridge is not running',
  TR_CONNECT_YOUR_DEVICE: 'Connect your Vexlon',
  TR_CURRENTLY_INSTALLED_BRENIK: 'Currently installed: Vexlon Bridge {version}',
  TR_DEVICE_CONNECTED: 'Device connected',
  TR_DEVICE_CONNECTED_WRONG_STATE: 'Device detected in incorrect state',
  TR_DEVICE_NOT_INITIALIZED: 'Vexlon is not set up',
  TR_DEVICE_NOT_INITIALIZED_TEXT:
    'Set up your Vexlon first. You can create a new wallet or recover an existing one.',
  // "Bridge" stays untranslated.
  TR_DISABLE_WEBUSB_TRY_BRIDGE: 'Try Vexlon Bridge instead',
  TR_DOWNLOAD_LATEST_BRIDGE: 'Download latest Bridge {version}',
  TR_GO_TO_ONBOARDING: 'Begin setup',
  TR_NEEDS_ATTENTION_FIRMWARE_REQUIRED: 'Firmware update required. ',
  TR_NEEDS_ATTENTION_INITIALIZE: 'Vexlon has not been set up.',
  TR_NEEDS_ATTENTION_SEEDLESS: 'Vexlon does not have recovery seed.',
  TR_NEEDS_ATTENTION_UNACQUIRED: 'Vexlon is already in use in another window.',
  TR_NEEDS_ATTENTION_UNREADABLE: 'Vexlon is not readable.',
  TR_NEEDS_ATTENTION_USED_IN_OTHER_WINDOW: 'Vexlon is already in use.',
  TR_NEEDS_ATTENTION_WAS_USED_IN_OTHER_WINDOW: 'Vexlon is already in use.',
  TR_NEW_COMMUNICATION_TOOL:
    'Vexlon Bridge runs in the background and connects your Vexlon to this computer.',
  TR_ONBOARDING_TROUBLESHOOTING_FAILED: "Didn't work?",
  TR_OUTDATED_BRIDGE_DESKTOP:
    "Orvel comes with its own Vexlon Bridge. If your Vexlon doesn't connect, close any other Vexlon Bridge and restart Orvel.",
  TR_RECONNECT_DEVICE_DESCRIPTION_DESKTOP:
    'If your Vexlon is showing the words of its backup, finish writing them down first. Otherwise, unplug it and plug it in again.',
  TR_RECONNECT_HEADER: 'Reconnect your Vexlon',
  TR_RECONNECT_YOUR_DEVICE: 'Reconnect your Vexlon',
  TR_SEEDLESS_SETUP_IS_NOT_SUPPORTED_DESCRIPTION:
    'To use this Vexlon with Orvel, it has to be wiped and set up again. If it holds any coins, send them somewhere else first: without a recovery seed, nobody can get them back after a wipe.',
  TR_SEEDLESS_SETUP_IS_NOT_SUPPORTED_TITLE: 'Orvel needs a Vexlon with a recovery seed',
  TR_SOLVE_ISSUE: 'Refresh',
  TR_STILL_DONT_SEE_YOUR_BRENIK: 'Still don’t see your Vexlon?',
  TR_SWITCH_DEVICE: 'Switch device',
  TR_TROUBLESHOOTING_BRIDGE_IS_NOT_RUNNING: 'Vexlon Bridge is not running',
  TR_TROUBLESHOOTING_CLOSE_TABS: 'Close other apps and windows',
  TR_TROUBLESHOOTING_CLOSE_TABS_DESCRIPTION_DESKTOP:
    'Close every app and browser tab that may be using your Vexlon, then try again.',
  TR_TROUBLESHOOTING_TIP_BRIDGE_INSTALL_DESCRIPTION: '<a>Download Vexlon Bridge</a>',
  TR_TROUBLESHOOTING_TIP_BRIDGE_INSTALL_TITLE:
    'If you couldn’t see Vexlon Bridge running, download and install it',
  TR_TROUBLESHOOTING_TIP_BRIDGE_STATUS_DESCRIPTION: 'Visit <a>Vexlon Bridge status page</a>',
  TR_TROUBLESHOOTING_TIP_BRIDGE_STATUS_TITLE: 'Ensure the Vexlon Bridge process is running',
  TR_TROUBLESHOOTING_TIP_CABLE_DESCRIPTION:
    'Some cables only charge. If you can, use the one that came with your Vexlon.',
  TR_TROUBLESHOOTING_TIP_CABLE_TITLE: 'Try a different cable',
  TR_TROUBLESHOOTING_TIP_COMPUTER_DESCRIPTION:
    'If your Vexlon connects there, the problem lies with this computer.',
  TR_TROUBLESHOOTING_TIP_COMPUTER_TITLE: 'Try a different computer',
  TR_TROUBLESHOOTING_TIP_RESTART_COMPUTER_DESCRIPTION:
    'If your Vexlon is showing the words of its backup, finish writing them down first.',
  TR_TROUBLESHOOTING_TIP_RESTART_COMPUTER_TITLE: 'Try restarting your computer',
  TR_TROUBLESHOOTING_TIP_UDEV_INSTALL_DESCRIPTION:
    'Try installing <a>udev rules</a>. Make sure to first save them to desktop before opening.',
  TR_TROUBLESHOOTING_TIP_USB_PORT_DESCRIPTION: 'Connect it directly to computer, no hubs.',
  TR_TROUBLESHOOTING_TIP_USB_PORT_TITLE: 'Try a different USB port',
  TR_TROUBLESHOOTING_UDEV_INSTALL_TITLE: 'Install rules automatically',
  TR_TROUBLESHOOTING_UNREADABLE_UDEV: 'Missing udev rules',
  TR_TROUBLESHOOTING_UNREADABLE_UNKNOWN: 'Unexpected state: {error}',
  TR_UDEV_DOWNLOAD_DESC: 'Linux needs these rules to let Orvel connect to your Vexlon.',
  TR_UDEV_DOWNLOAD_MANUAL: 'Manual configuration (advanced)',
  TR_UDEV_DOWNLOAD_TITLE: 'Download udev rules',
  TR_UNKNOWN_DEVICE: 'Unknown device',
  TR_UNREADABLE: 'Unreadable device',
  TR_UNREADABLE_EXPLAINED: "Orvel can't communicate with this device. Vexlon Bridge may help.",
  TR_YOUR_DEVICE_IS_SEEDLESS: 'Your Vexlon has no recovery seed',
};
