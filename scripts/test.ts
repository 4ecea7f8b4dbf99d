/*
 * Runs the project's checks and tests, and ends with one total and an exit code. Without arguments
 * the type checks and the linter go first, side by side; with arguments, which narrow the choice
 * of test files, they are left out. The build precedes the end-to-end files, which then share out
 * among parallel lanes after all other tests have run. Every Vitest run leaves a JSON report in a
 * temporary folder, and the totals come from these once all runs are over.
 */
import { execFileSync, spawn, spawnSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { availableParallelism, tmpdir } from 'node:os';
import { join, relative } from 'node:path';

interface Step {
  name: string;
  command: string[];
}

interface Report {
  numPassedTests: number;
  numFailedTests: number;
  testResults: { name: string; startTime: number; endTime: number }[];
}

const packages: string[] = JSON.parse(readFileSync('package.json', 'utf8')).workspaces;

const CHECKS: Step[] = [
  ...[...packages, 'scripts'].map((name) => ({
    name: `types of ${name}`,
    command: ['node_modules/.bin/tsc', '-p', name],
  })),
  { name: 'lint and format', command: ['node_modules/.bin/biome', 'ci', '--error-on-warnings', '.'] },
];

// Not by npx: in a loopback of its own, that may wait minutes for a registry.
const VITEST = 'node_modules/.bin/vitest';

const BUILD: Step = { name: 'build', command: ['npm', 'run', '--silent', 'build'] };

/** Started programs have fixed ports: only with a loopback each can they run side by side. */
const OWN_LOOPBACK = ['-n', 'sh', '-c', 'ip link set lo up && exec "$@"', 'sh'];
/**
 * Tries it out with a command that does nothing, since not every system lets a user make a network
 * namespace. The last "sh" of the list becomes $0, so "$@" begins with the command itself.
 */
const hasOwnLoopbacks = spawnSync('unshare', [...OWN_LOOPBACK, 'true']).status === 0;

// A log that nobody sees in a terminal is read as plain text.
if (!process.stdout.isTTY) process.env.NO_COLOR = '1';

// The tests' pages need React's development version, whatever stands there.
delete process.env.NODE_ENV;

/**
 * Resolves to whether the program succeeded and never rejects, so one failure doesn't stop the
 * others. Output is collected and shown only on failure, unless live hands the terminal over; then
 * there are no streams to read.
 */
const run = ({ name, command: [program = '', ...args] }: Step, live = false) =>
  new Promise<boolean>((resolve) => {
    const started = Date.now();
    const child = spawn(program, args, { stdio: live ? 'inherit' : ['ignore', 'pipe', 'pipe'] });
    let output = '';
    for (const stream of [child.stdout, child.stderr])
      stream?.on('data', (data) => {
        output += data;
      });
    child.on('error', (error) => {
      output += error.message;
    });
    // Unlike "exit", "close" waits for the output streams to end, so the collected text is
    // complete.
    child.on('close', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1);
      console.log(`${code === 0 ? 'ok    ' : 'FAILED'} ${name} (${seconds} s)`);
      if (code !== 0 && output) console.log(output);
      resolve(code === 0);
    });
  });

const wanted = process.argv.slice(2);
const listed: { file: string; projectName: string }[] = JSON.parse(
  execFileSync(VITEST, ['list', ...wanted, '--filesOnly', '--json'], { encoding: 'utf8' }),
);
// The long ones first, so that none is left to run alone at the end.
const endToEnd = listed
  .flatMap(({ file, projectName }) => (projectName === 'e2e' ? [relative('.', file)] : []))
  .sort((a, b) => statSync(b).size - statSync(a).size);

const reports = mkdtempSync(join(tmpdir(), 'orvel-tests-'));
/**
 * Numbers the reports, 0.json, 1.json and so on, so that runs side by side don't overwrite each
 * other's.
 */
let runs = 0;
const vitest = (...args: string[]) => [
  ...[VITEST, 'run', '--reporter=default', '--reporter=json'],
  `--outputFile=${join(reports, `${runs++}.json`)}`,
  ...args,
];

const steps = wanted.length > 0 ? [] : await Promise.all(CHECKS.map((step) => run(step)));
if (endToEnd.length > 0) steps.push(await run(BUILD));

const tests: boolean[] = [];
// Skipped when the arguments match end-to-end files alone. When they match nothing Vitest still
// runs, and its result counts.
if (listed.length > endToEnd.length || listed.length === 0)
  tests.push(await run({ name: 'tests', command: vitest('--project=!e2e', ...wanted) }, true));
/**
 * Has to be read before the lanes start, as they empty the list. A single file can have the
 * terminal to itself.
 */
const live = endToEnd.length === 1;
/**
 * Half the processors, rounded up: 8 give 4 lanes, 3 give 2. With a shared loopback the fixed
 * ports allow just one.
 */
const lanes = hasOwnLoopbacks ? Math.ceil(availableParallelism() / 2) : 1;
await Promise.all(
  Array.from({ length: lanes }, async () => {
    // The lanes draw from one queue. Taking a file is synchronous, so no two get the same, and a
    // lane ends when nothing is left.
    for (let file = endToEnd.shift(); file; file = endToEnd.shift()) {
      const command = [
        ...(hasOwnLoopbacks ? ['unshare', ...OWN_LOOPBACK] : []),
        ...vitest('--project=e2e', file),
      ];
      tests.push(await run({ name: file, command }, live));
    }
  }),
);

const results: Report[] = readdirSync(reports).map((name) =>
  JSON.parse(readFileSync(join(reports, name), 'utf8')),
);
rmSync(reports, { recursive: true });
const sum = (count: (report: Report) => number) => results.reduce((all, report) => all + count(report), 0);
const countFailed = (outcomes: boolean[]) => outcomes.filter((hasPassed) => !hasPassed).length;

if (wanted.length === 0) {
  console.log('\nSlowest test files:');
  for (const { name, startTime, endTime } of results
    .flatMap(({ testResults }) => testResults)
    .sort((a, b) => b.endTime - b.startTime - (a.endTime - a.startTime))
    .slice(0, 8))
    console.log(`${((endTime - startTime) / 1000).toFixed(1).padStart(7)} s  ${relative('.', name)}`);
}
/**
 * A passed check or build counts as one, like a single test.
 */
const passed = steps.filter(Boolean).length + sum((report) => report.numPassedTests);
// An unhandled rejection or a file that doesn't load fails its run without failing a test.
const failed =
  countFailed(steps) +
  Math.max(
    sum((report) => report.numFailedTests),
    countFailed(tests),
  );
// Failing tests also fail their run, so the larger count is taken, not the sum: three failed tests
// in two runs make 3, and a file that doesn't load makes 1.
console.log(`\n${passed} passed, ${failed} failed`);
// Setting the code instead of exiting lets pending output be written first.
process.exitCode = failed ? 1 : 0;
