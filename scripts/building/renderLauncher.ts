interface PackedProgram {
  version: string;
  /** Of the archive that follows these lines. */
  hash: string;
  /** How many files the archive holds. */
  files: number;
}

/** The head of the one file: it unpacks the rest into the user's cache and starts it there. */
export const renderLauncher = ({ version, hash, files }: PackedProgram): string => `#!/bin/sh
version=${version}
set -e
node=$(node --version 2>/dev/null || echo none)
if [ "$(printf '%s\\n' v20.11 "$node" | sort -V | head -n 1)" != v20.11 ]; then
  text="Vexlon Orvel needs the package nodejs, version 20.11 or newer. Installed: $node."
  echo "$text" >&2
  [ -t 2 ] || notify-send "Vexlon Orvel" "$text" 2>/dev/null || :
  exit 1
fi
cache=\${XDG_CACHE_HOME:-$HOME/.cache}/orvel/programs
mkdir -p "$cache"
cache=$(readlink -f "$cache")
export APPIMAGE="$(readlink -f "$0")" APPDIR="$cache/$version-${hash}"
# Whoever tidies up caches may have taken a part of it.
is_whole() { [ "$(find "$APPDIR" -type f 2>/dev/null | wc -l)" -eq ${files} ]; }
if ! is_whole; then
  aside=$(mktemp -d "$cache/.unpacking.XXXXXX")
  LC_ALL=C sed '1,/^exec /d' "$APPIMAGE" | tar -xzo -C "$aside" || { rm -rf "$aside"; exit 1; }
  is_whole || rm -rf "$APPDIR"
  mv -T "$aside" "$APPDIR" 2>/dev/null || rm -rf "$aside"
fi
for old in "$cache"/*; do
  [ "$old" = "$APPDIR" ] || grep -qsF "$old/" /proc/[0-9]*/cmdline || rm -rf "$old"
done
exec node "$APPDIR/main/orvel.js" "$@"
`;
