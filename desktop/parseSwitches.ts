export type Switches = Readonly<Record<string, string>>;

/** The "--name" and "--name=value" arguments; a switch without a value has the empty text. */
export const parseSwitches = (args: readonly string[]): Switches =>
  Object.fromEntries(
    args
      .filter((arg) => arg.startsWith('--'))
      .map((arg) => {
        const [name = '', ...value] = arg.slice(2).split('=');
        return [name, value.join('=')];
      }),
  );
