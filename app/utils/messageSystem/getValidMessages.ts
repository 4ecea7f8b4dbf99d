/*
 * Picks the messages of a config that suit the present app, system, settings, transport and
 * device. Conditions of an action are alternatives, while the fields given within one condition
 * must hold together; a field left out restricts nothing. The field checks get their facts from
 * the context, the environment and the clock, and leave version ranges to
 * satisfiesVersionCondition. The result keeps the config's order, and a null config gives an empty
 * list.
 */
import type { AppDevice } from '../../state/AppDevice.ts';
import type { Message, MessageCondition, MessageSystemConfig } from '../../state/MessageSystemState.ts';
import type { TransportState } from '../../state/OrvelState.ts';
import { APP_VERSION } from '../../tables/RENDERER_CONSTANTS.ts';
import { getDeviceModel, getFirmwareVersion, isBitcoinOnly } from '../device/deviceTraits.ts';
import { getOsName, getOsVersion } from '../env/environment.ts';
import { satisfiesVersionCondition, validVersionOf } from './versionConditions.ts';

export interface MessageContext {
  device?: AppDevice;
  transport?: TransportState;
  settings: { tor: boolean; enabledNetworks: readonly string[] };
}

type Fields = Required<MessageCondition>;

/**
 * Both ends are included. A date that can't be parsed becomes NaN, which fails either comparison.
 */
const isNow = ({ from, to }: Fields['duration']) =>
  Date.parse(from) <= Date.now() && Date.now() <= Date.parse(to);

/**
 * One matching set of entries is enough, but all entries in it must agree. With btc alone enabled
 * and tor off, { eth: true } fails while { btc: true, tor: false, eth: false } holds. A key other
 * than "tor" is taken as a network symbol.
 */
const matchesSettings = (wanted: Fields['settings'], { tor, enabledNetworks }: MessageContext['settings']) =>
  wanted.some((entries) =>
    Object.entries(entries).every(
      ([key, value]) => value === (key === 'tor' ? tor : enabledNetworks.includes(key)),
    ),
  );

/**
 * The lowercased type is the key of the condition, so "Bridge" is looked up as "bridge".
 */
const matchesTransport = (wanted: Fields['transport'], { type, version }: TransportState = {}) =>
  !!type && !!version && satisfiesVersionCondition(wanted, type.toLowerCase(), version);

const matchesDevice = (wanted: Fields['devices'], device?: AppDevice) => {
  // An empty list asks that no device be connected, unlike a missing list, which asks nothing.
  if (!wanted.length) return !device;
  if (!device?.features) return false;
  const vendor = device.features.vendor?.toLowerCase();
  // An entry's variant may be "*" or the one that the device has.
  const variants = ['*', isBitcoinOnly(device) ? 'bitcoin-only' : 'regular'];
  return wanted.some(
    (entry) =>
      entry.model.toUpperCase() === getDeviceModel(device) &&
      entry.vendor.toLowerCase() === vendor &&
      satisfiesVersionCondition(entry, 'firmware', getFirmwareVersion(device)) &&
      variants.includes(entry.variant.toLowerCase()),
  );
};

const holds = (
  { duration, environment, os, settings, transport, devices }: MessageCondition,
  context: MessageContext,
) =>
  (!duration || isNow(duration)) &&
  (!environment || satisfiesVersionCondition(environment, 'desktop', validVersionOf(APP_VERSION))) &&
  (!os || satisfiesVersionCondition(os, getOsName(), validVersionOf(getOsVersion()))) &&
  (!settings || matchesSettings(settings, context.settings)) &&
  (!transport || matchesTransport(transport, context.transport)) &&
  (!devices || matchesDevice(devices, context.device));

/** The messages without conditions, and those of which one condition holds. */
export const getValidMessages = (config: MessageSystemConfig | null, context: MessageContext): Message[] =>
  (config?.actions ?? [])
    .filter(({ conditions }) => !conditions.length || conditions.some((one) => holds(one, context)))
    .map(({ message }) => message);
