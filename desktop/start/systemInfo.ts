/*
 * Puts together the lines that describe this build and the computer it runs on. The details of the
 * computer come from Node.js and from text files of Linux, which are read whole and searched for
 * named values. What can't be read is left blank or replaced by a fallback, so a missing file
 * doesn't make the report fail.
 */
import { readFileSync } from 'node:fs';
import { arch, cpus, platform, totalmem } from 'node:os';
import { args, isDev } from '../environment.ts';
import { formatBytes } from '../logging/formatBytes.ts';
import { withoutQuery } from '../logging/withoutQuery.ts';

export const getBuildInfo = (): string[] => [
  'Info:',
  `- Version: ${__VERSION__}`,
  `- Node: ${process.versions.node}`,
  `- Commit: ${__COMMIT__}`,
  `- Dev: ${isDev ? 'Yes' : 'No'}`,
  `- Args: ${args.map(withoutQuery).join(' ')}`,
  `- CWD: ${process.cwd()}`,
];

const readText = (file: string) => {
  try {
    return readFileSync(file, 'utf8').trim();
  } catch {
    return '';
  }
};

/** The values of "NAME: value" or "NAME=value" lines. */
const readValues = (text: string, name: string) =>
  [...text.matchAll(new RegExp(`^${name}\\s*[:=]\\s*"?(.*?)"?$`, 'gm'))].map(([, value = '']) => value);

/** What the system knows of the computer, read from its own files. */
export const getComputerInfo = (): string[] => {
  const release = readText('/etc/os-release');
  const processors = readText('/proc/cpuinfo');
  const cores = cpus().length;
  // `/proc/cpuinfo` repeats the socket's id for every logical processor, so the set counts each
  // socket once. Where no id is listed, one socket is assumed.
  const sockets = new Set(readValues(processors, 'physical id')).size || 1;
  // `cpu cores` is the number in one socket. With 2 sockets of 8 cores and 32 logical processors,
  // this gives 16, and the line below reads `2x16(+16)`.
  const physical = sockets * (Number(readValues(processors, 'cpu cores')[0]) || cores);
  // Speeds are in MHz: 4200 becomes `4.2`. The extra 0 keeps the result from being -Infinity when
  // no processor is listed.
  const speed = (Math.max(...cpus().map((cpu) => cpu.speed), 0) / 1000).toFixed(1);
  const isVirtual = / hypervisor( |$)/m.test(processors);
  const vendor = readValues(processors, 'vendor_id')[0] ?? '';
  return [
    'Info:',
    `- Platform: ${platform()} ${arch()}`,
    `- OS: ${readValues(release, 'NAME')[0] ?? ''} ${readValues(release, 'VERSION_ID')[0] ?? ''}`,
    `- Manufacturer: ${readText('/sys/class/dmi/id/sys_vendor')}`,
    `- Model: ${readText('/sys/class/dmi/id/product_name')}`,
    `- Virtual: ${isVirtual ? 'Yes' : 'No'}`,
    `- CPU: ${vendor} ${cpus()[0]?.model ?? ''}`,
    `- Cores: ${sockets}x${physical}(+${Math.max(cores - physical, 0)}) @ ${speed}GHz`,
    `- RAM: ${formatBytes(totalmem())}`,
  ];
};
