/*
 * Adds, marks and removes notifications in answer to actions. For each action the state is noted,
 * the action is passed on, and respond then picks a thunk, or nothing, from the action and the
 * earlier state. The thunk runs last and reads the current state, so it sees what the reducers
 * made of the action, while respond can still look at devices and pages that are gone by then.
 */
import type { AppAction } from '../actions/AppAction.ts';
import { addEvent } from '../actions/notifications/addNotification.ts';
import {
  closeNotification,
  removeNotifications,
  resetUnseen,
} from '../actions/notifications/notificationActions.ts';
import type { Thunk } from '../actions/Thunk.ts';
import type { AppDevice, DeviceReport } from '../state/AppDevice.ts';
import type { AppState } from '../state/AppState.ts';
import type { NotificationEntry } from '../state/NotificationEntry.ts';
import { isSameDevice, isSameInstance } from '../utils/device/isSameDevice.ts';
import { getTxNotifications } from '../utils/notification/getTxNotifications.ts';
import type { AppMiddleware } from './Middleware.ts';

const remove =
  (isOver: (entry: NotificationEntry) => boolean): Thunk =>
  (dispatch, getState) => {
    // The entries are looked up when the thunk runs, not when it is made. Without a match nothing
    // is dispatched.
    const entries = getState().notifications.filter(isOver);
    if (entries.length) dispatch(removeNotifications(entries));
  };

const removeOfTransactions =
  (ids: string[]): Thunk =>
  (dispatch, getState) => {
    // An id is a txid or the descriptor of an account, depending on the action; getTxNotifications
    // is asked for each in turn.
    const entries = ids.flatMap((id) => getTxNotifications(id, getState().notifications));
    if (entries.length) dispatch(removeNotifications(entries));
  };

/** Takes back that a payment was lost, also from the screen. */
const removeLost =
  (txid: string): Thunk =>
  (dispatch, getState) => {
    // The entries are collected once, before the first is closed, so that closing and removing
    // work on the same ones.
    const told = getState().notifications.filter((entry) => entry.type === 'tx-lost' && entry.txid === txid);
    for (const { id } of told) dispatch(closeNotification(id));
    if (told.length) dispatch(removeNotifications(told));
  };

const addConnected =
  (connected: DeviceReport): Thunk =>
  (dispatch, getState) => {
    const { devices, orvel } = getState();
    // The device is looked up by path in the list as it is after the report was handled. If it is
    // not there, nothing is told.
    const device = devices.find(({ path }) => path === connected.path);
    if (!device) return;
    // A device that is already selected needs no attention, so its entry starts as seen.
    const seen = isSameDevice(connected, orvel.device);
    dispatch(
      remove(
        ({ type, device: about }) => type === 'device-connect_unacquired' && about?.path === device.path,
      ),
    );
    // Without features the device is unacquired and is told of even if it was known. A remembered
    // one gets no entry.
    if (!device.features) dispatch(addEvent({ type: 'device-connect_unacquired', seen, device }));
    else if (!device.remember) dispatch(addEvent({ type: 'device-connect', seen, device }));
  };

const markSeen =
  (selected: AppDevice): Thunk =>
  (dispatch, getState) => {
    // Entries that were seen before are left out, so selecting a device again dispatches nothing.
    const entries = getState().notifications.filter(
      ({ type, seen, device }) => type === 'device-connect' && !seen && isSameDevice(device, selected),
    );
    if (entries.length) dispatch(resetUnseen(entries));
  };

/** Drops the entries of wallets that are gone. */
const removeOfDevices = (gone: AppDevice[]): Thunk =>
  remove(({ device }) =>
    gone.some((wallet) => (wallet.features ? isSameInstance(device, wallet) : isSameDevice(device, wallet))),
  );

const respond = (action: AppAction, before: AppState): Thunk | undefined => {
  switch (action.type) {
    case '@orvel/app-changed':
      // The earlier state has the page that is being left. The entries count as seen on leaving
      // the notifications, not on opening them.
      if (before.router.app !== 'notifications') return undefined;
      return (dispatch) => void dispatch(resetUnseen());
    case 'device-connect':
    case 'device-connect_unacquired':
      return addConnected(action.payload);
    case '@orvel/select-device':
      return action.payload && markSeen(action.payload);
    case 'device-disconnect':
      // The devices come from the earlier state, because one that is not remembered may have left
      // the list by now. Several wallets can share the path, and each that is not remembered loses
      // its entries.
      return removeOfDevices(
        before.devices.filter(({ path, remember }) => path === action.payload.path && !remember),
      );
    case '@orvel/forget-device':
      return removeOfDevices([action.payload]);
    case '@send/payment-taken':
      return removeLost(action.txid);
    case '@send/payment-lost':
      // Without a rival the notice of the loss stays; with one it is taken back.
      return action.rival ? removeLost(action.txid) : undefined;
    case '@transaction/remove':
      return removeOfTransactions(action.txs.map(({ txid }) => txid));
    case '@transaction/replace':
      return removeOfTransactions([action.txid]);
    case '@account/remove':
      return removeOfTransactions(action.payload.map(({ descriptor }) => descriptor));
    case '@orvel/auth-device':
      return addEvent({ type: '@orvel/auth-device', seen: true });
    default:
      return undefined;
  }
};

/** Turns what happens to devices and transactions into notifications, and drops those that are over. */
export const notificationsMiddleware: AppMiddleware =
  ({ dispatch, getState }) =>
  (next) =>
  (action) => {
    // This has to be read before next, which changes the state.
    const before = getState();
    const result = next(action);
    const response = respond(action, before);
    if (response) dispatch(response);
    return result;
  };
