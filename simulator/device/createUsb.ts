/**
 * One page's `navigator.usb` in front of software devices, as strict as a browser: a device has to be open and
 * configured, a claim is exclusive, reports have 64 bytes, and a read waits until a report comes, its interface is
 * released or the cable is pulled.
 *
 * The function uses nothing outside itself, so that its source can be given to a page.
 * @param url of the daemon that serves the software devices: it is the bus here, and a session at it is a claim
 */
export function createUsb(url: string) {
  // A report is a leading 63 followed by 63 bytes of the message stream, which is why the slices
  // below advance by REPORT - 1.
  const REPORT = 64;
  const CANCEL = 20;
  const DEBUG_DECISION = 100;
  const usb = new EventTarget();
  // Keyed by the daemon's path. A device that leaves the list and comes back later gets a new
  // object, so an old one stays unplugged for good.
  const devices = new Map<string, ReturnType<typeof createDevice>>();
  const stopping = new AbortController();

  const ask = async (path: string, body?: string, init?: RequestInit) => {
    const response = await fetch(url + path, { method: 'POST', body, ...init });
    const text = await response.text();
    if (!response.ok) throw new Error(text);
    return text;
  };
  // It returns `never`, so it can stand to the right of `??` and `||` without widening the type.
  const fail = (name: string, message: string): never => {
    throw new DOMException(message, name);
  };

  /** A claimed interface. */
  const createPipe = (prefix: string, session: string) => {
    // At most one of these two queues has entries: a report goes to the oldest waiting read and is
    // stored here only when none waits.
    const reports: Uint8Array[] = [];
    const reads: { resolve(report: Uint8Array): void; reject(error: unknown): void }[] = [];
    // Bytes of the message being written, without each report's leading 63. While it is empty, the
    // next report has to begin a message.
    let frame: number[] = [];
    let unanswered = 0;
    let written = 0;
    const abort = (name: string, message: string) => {
      for (const { reject } of reads.splice(0)) reject(new DOMException(message, name));
    };
    const answer = (hex: string) => {
      // Puts the two start marks before the reply and cuts it into reports. A reply of 106 bytes
      // makes 108 with the marks, so two reports carry 63 and 45 of them, and the second one ends
      // in zeros.
      const bytes = [35, 35, ...hex.match(/../g)!.map((byte) => Number.parseInt(byte, 16))];
      for (let start = 0; start < bytes.length; start += REPORT - 1) {
        const report = new Uint8Array(REPORT);
        report.set([63, ...bytes.slice(start, start + REPORT - 1)]);
        if (reads.length) reads.shift()!.resolve(report);
        else reports.push(report);
      }
    };
    const deliver = async (bytes: number[]) => {
      const type = bytes[0]! * 256 + bytes[1]!;
      const hex = bytes.map((byte) => byte.toString(16).padStart(2, '0')).join('');
      // A Cancel is answered in place of the message that waits.
      if (type === DEBUG_DECISION || (type === CANCEL && unanswered)) {
        // The text of this response is dropped, and so is a failure: the write succeeds either way
        // and no report comes of it.
        await ask(`${prefix}/post/${session}`, hex).catch(() => {});
        return;
      }
      // The call is not awaited, because its answer may depend on a person, and the page must be
      // able to finish this write and send a Cancel meanwhile. The count falls again before the
      // reply is cut into reports.
      unanswered++;
      ask(`${prefix}/call/${session}`, hex)
        .finally(() => unanswered--)
        .then(answer, () => abort('NetworkError', 'A transfer error has occurred.'));
    };
    return {
      abort,
      read: async () =>
        reports.shift() ?? new Promise<Uint8Array>((resolve, reject) => reads.push({ resolve, reject })),
      write: async (report: Uint8Array) => {
        if (report.length !== REPORT || report[0] !== 63) fail('NetworkError', 'This is no report.');
        if (!frame.length && (report[1] !== 35 || report[2] !== 35))
          fail('NetworkError', 'This begins no message.');
        frame.push(...report.subarray(1));
        // The length field counts the payload alone; the 8 covers marks, type and the field
        // itself. With a payload of 100 the end is 108, so the second report completes the message
        // (63 < 108 <= 126).
        const end = 8 + new DataView(Uint8Array.from(frame.slice(4, 8)).buffer).getUint32(0);
        if (frame.length >= end) {
          const message = frame.slice(2, end);
          // Cleared before the await, so that a report written meanwhile begins a new message
          // instead of extending this one.
          frame = [];
          await deliver(message);
        }
        // Transfers take time, in which other things happen.
        else if (++written % 64 === 0) await new Promise((resolve) => setTimeout(resolve));
      },
      release: () => {
        abort('AbortError', 'The transfer was cancelled.');
        // `keepalive` lets the request finish even when the page that sent it is being closed.
        return ask(`${prefix}/release/${session}`, undefined, { keepalive: true }).catch(() => {});
      },
    };
  };

  const createDevice = (path: string, vendorId: number, productId: number) => {
    const pipes = new Map<number, ReturnType<typeof createPipe>>();
    let isConfigured = false;
    let isBusy = false;
    const cable = new AbortController();
    const check = (needsOpen = true) => {
      if (cable.signal.aborted) fail('NotFoundError', 'The device was disconnected.');
      if (isBusy) fail('InvalidStateError', 'An operation that changes the device state is in progress.');
      if (needsOpen && !device.opened) fail('InvalidStateError', 'The device must be opened first.');
    };
    // Operations that change the state are not queued: the flag is set in the same turn as the
    // check, so a second one fails while the first runs. `finally` frees the device after a failed
    // step too.
    const change = async (step: () => unknown, needsOpen = true) => {
      check(needsOpen);
      isBusy = true;
      try {
        await step();
      } finally {
        isBusy = false;
      }
    };
    // Transfers may run during a state change as long as the device is open; `check` is called
    // here just to throw the fitting error. Endpoint 1 belongs to interface 0 and endpoint 2 to
    // interface 1.
    const getPipe = (endpoint: number) => {
      if (cable.signal.aborted || !device.opened) check();
      return (
        pipes.get(endpoint - 1) ?? fail('NotFoundError', 'The endpoint is not part of a claimed interface.')
      );
    };
    const release = async (face: number) => {
      const pipe = pipes.get(face);
      // Taken out before the request goes, so transfers find no pipe from here on and a second
      // release has nothing to do.
      pipes.delete(face);
      await pipe?.release();
    };
    const releaseAll = () => Promise.all([0, 1].map(release));
    const interfaces = [1, 2].map((endpointNumber) => ({
      alternates: [{ interfaceClass: 255, endpoints: [{ endpointNumber }] }],
    }));

    const device = {
      vendorId,
      productId,
      serialNumber: path,
      configurations: [{ interfaces }],
      opened: false as boolean,
      open: () => change(() => Object.assign(device, { opened: true }), false),
      close: () => change(() => releaseAll().then(() => Object.assign(device, { opened: false })), false),
      selectConfiguration: (value: number) =>
        change(() => {
          isConfigured = value === 1 || fail('NotFoundError', 'The configuration is not supported.');
        }),
      reset: () =>
        change(() => {
          // Waiting reads end, while the claims and their sessions stay.
          for (const pipe of pipes.values()) pipe.abort('AbortError', 'The transfer was cancelled.');
        }),
      claimInterface: (face: number) =>
        change(async () => {
          if (!isConfigured) fail('InvalidStateError', 'The device must have a configuration selected.');
          // Claiming again keeps the session that is already held.
          if (pipes.has(face)) return;
          const prefix = face ? '/debug' : '';
          // Any failure reads as a refused claim, also when the pulled cable aborts the request.
          // The pipe is stored after the reply, so a failed claim leaves nothing behind.
          const reply = await ask(`${prefix}/acquire/${path}/null`, undefined, {
            signal: cable.signal,
          }).catch(() =>
            fail(
              'NetworkError',
              "Failed to execute 'claimInterface' on 'USBDevice': Unable to claim interface.",
            ),
          );
          pipes.set(face, createPipe(prefix, JSON.parse(reply).session));
        }),
      releaseInterface: (face: number) => change(() => release(face)),
      transferOut: async (endpoint: number, report: Uint8Array) => {
        await getPipe(endpoint).write(report);
        return { status: 'ok', bytesWritten: report.length };
      },
      transferIn: async (endpoint: number, length: number) => {
        const { buffer } = await getPipe(endpoint).read();
        return length < REPORT ? { status: 'babble' } : { status: 'ok', data: new DataView(buffer) };
      },
    };
    const unplug = () => {
      cable.abort();
      for (const pipe of pipes.values()) pipe.abort('NetworkError', 'A transfer error has occurred.');
    };
    return { device, unplug, releaseAll };
  };

  // The daemon's last list as it came, handed back with each `/listen`.
  let listed = '[]';
  const follow = (list: string) => {
    listed = list;
    const present: { path: string; vendor: number; product: number }[] = JSON.parse(list);
    // Devices that are gone leave before new ones enter, and each event follows its change to the
    // map.
    for (const [path, { unplug }] of devices) {
      if (present.some((entry) => entry.path === path)) continue;
      devices.delete(path);
      unplug();
      usb.dispatchEvent(new Event('disconnect'));
    }
    for (const { path, vendor, product } of present) {
      if (devices.has(path)) continue;
      devices.set(path, createDevice(path, vendor, product));
      usb.dispatchEvent(new Event('connect'));
    }
  };
  const ready = ask('/enumerate').then(follow);
  ready
    .then(async () => {
      // The loop ends with the first failed request, a stop included; the empty list then unplugs
      // whatever is left.
      for (;;) follow(await ask('/listen', listed, { signal: stopping.signal }));
    })
    .catch(() => follow('[]'));

  const getDevices = () => ready.then(() => [...devices.values()].map(({ device }) => device));
  return Object.assign(usb, {
    getDevices,
    requestDevice: async () => (await getDevices())[0] ?? fail('NotFoundError', 'No device selected.'),
    /** What the browser does when the page is gone. */
    close: async () => {
      // The releases below begin in this same turn, before the aborted loop gets to empty the map.
      stopping.abort();
      await Promise.all([...devices.values()].map(({ releaseAll }) => releaseAll()));
    },
  });
}
