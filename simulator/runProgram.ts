/** The other side of `startProgram`: starts the servers, tells their ports, and ends when asked to. */
export async function runProgram(name: string, start: () => Promise<{ port: number }>): Promise<void> {
  for (const signal of ['SIGTERM', 'SIGINT'] as const) process.on(signal, () => process.exit(0));
  // Started by a test or a script: never outlive it.
  process.on('disconnect', () => process.exit(0));
  try {
    const ports = await start();
    process.send?.(ports);
  } catch (error) {
    console.error(`${name} can't start: ${(error as Error).message}`);
    process.exit(1);
  }
}
