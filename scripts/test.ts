import { execFileSync, spawn } from 'node:child_process';
import { readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, relative } from 'node:path';

interface Step {
  name: string;
  command: string[];
}

interface FileReport {
  name: string;
  startTime: number;
  endTime: number;
}

interface Report {
  numPassedTests: number;
  numFailedTests: number;
  success: boolean;
  testResults: FileReport[];
}

const packages: string[] = JSON.parse(readFileSync('package.json', 'utf8')).workspaces;

/** Each is made from the one before. */
const BUILDS: Step[] = [
  { name: 'build', command: ['npm', 'run', '--silent', 'build'] },
  { name: 'build of the desktop programs', command: ['npm', 'run', '--silent', 'build:desktop'] },
];

// A log that nobody sees in a terminal is read as plain text.
if (!process.stdout.isTTY) process.env.NO_COLOR = '1';

const run = ({ name, command: [program = '', ...args] }: Step, live = false) =>
  new Promise<boolean>((resolve) => {
    const started = Date.now();
    const child = spawn(program, args, { stdio: live ? 'inherit' : ['ignore', 'pipe', 'pipe'] });
    let output = '';
    child.stdout?.on('data', (data) => {
      output += data;
    });
    child.stderr?.on('data', (data) => {
      output += data;
    });
    child.on('error', (error) => {
      output += error.message;
      resolve(false);
    });
    child.on('close', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1);
      console.log(`${code === 0 ? 'ok    ' : 'FAILED'} ${name} (${seconds} s)`);
      if (code !== 0 && output) console.log(output);
      resolve(code === 0);
    });
  });

const files = process.argv.slice(2);
if (files.length > 0) {
  const listed = execFileSync('npx', ['vitest', 'list', '--filesOnly', ...files], { encoding: 'utf8' });
  const steps: Step[] = [
    // Only end-to-end tests start the built programs.
    ...(listed.includes('.e2e.test.') ? BUILDS : []),
    { name: 'tests', command: ['npx', 'vitest', 'run', ...files] },
  ];
  for (const step of steps) if (!(await run(step, true))) process.exit(1);
  process.exit(0);
}

const checks: Step[] = [
  ...packages.map((name) => ({ name: `types of ${name}`, command: ['npx', 'tsc', '-p', name] })),
  { name: 'types of scripts', command: ['npx', 'tsc', '-p', 'scripts'] },
  { name: 'lint and format', command: ['npx', 'biome', 'ci', '--error-on-warnings', '.'] },
];

const results = await Promise.all(checks.map((step) => run(step)));
for (const step of BUILDS) results.push(await run(step));

const reportFile = join(tmpdir(), `orvel-tests-${process.pid}.json`);
const testsPassed = await run(
  {
    name: 'tests',
    command: ['npx', 'vitest', 'run', '--reporter=default', '--reporter=json', `--outputFile=${reportFile}`],
  },
  true,
);

let passed = results.filter(Boolean).length;
let failed = results.length - passed;
try {
  const report: Report = JSON.parse(readFileSync(reportFile, 'utf8'));
  rmSync(reportFile);
  console.log('\nSlowest test files:');
  for (const { name, startTime, endTime } of report.testResults
    .sort((a, b) => b.endTime - b.startTime - (a.endTime - a.startTime))
    .slice(0, 8))
    console.log(`${((endTime - startTime) / 1000).toFixed(1).padStart(7)} s  ${relative('.', name)}`);
  passed += report.numPassedTests;
  // An unhandled rejection or a file that doesn't load fails the run without failing a test.
  failed += report.numFailedTests || (testsPassed ? 0 : 1);
} catch {
  console.log('The test runner left no report.');
  failed += 1;
}
console.log(`\n${passed} passed, ${failed} failed`);
process.exitCode = failed ? 1 : 0;
