import { spawnSync } from 'node:child_process';

/** Runs every `*.bench.ts` below the folders given, or below all, one after the other. */
const wanted = process.argv.slice(2);
const files = spawnSync('git', ['ls-files', '-co', '--exclude-standard', '*.bench.ts'], { encoding: 'utf8' })
  .stdout.split('\n')
  .filter((file) => file && (!wanted.length || wanted.some((part) => file.includes(part))));

for (const file of files) {
  console.log(`\n${file}`);
  spawnSync('npx', ['tsx', file], { stdio: 'inherit' });
}
