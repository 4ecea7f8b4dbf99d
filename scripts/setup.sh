# Installs what is missing; called by ./run and ./test with the system packages that they need.
# Everything is skipped when it is there, so that a second start needs no network.

say() { printf '\033[1m==>\033[0m %s\n' "$*"; }

need_programs() { # PROGRAM:PACKAGE ... (or PROGRAM|PROGRAM:PACKAGE, where any of them will do)
  local missing=() entry
  for entry in "$@"; do
    local names=${entry%%:*}
    # Unquoted: each of the names is looked for.
    command -v ${names//|/ } >/dev/null 2>&1 || missing+=("${entry##*:}")
  done
  need_packages "${missing[@]}"
}

suggest_program() { # PROGRAM PACKAGE FEATURE
  PATH="$PATH:/usr/sbin:/sbin" command -v "$1" >/dev/null 2>&1 || say "$3 needs the package $2, which isn't installed"
}

need_fonts() {
  # Reads the whole list: "grep -q" would stop early, and fc-list would count as failed.
  fc-list | grep -i dejavu >/dev/null || need_packages fonts-dejavu-core
}

need_packages() {
  [ $# -gt 0 ] || return 0
  local hint=
  [[ " $* " != *" chromium "* ]] ||
    hint=$'\nWhere apt has no chromium, as on Ubuntu: sudo snap install chromium, or install Google Chrome.'
  if [ "$(id -u)" != 0 ] || ! command -v apt-get >/dev/null 2>&1; then
    echo "Missing on this machine: $*. Install them, for example with: sudo apt-get install $*$hint" >&2
    exit 1
  fi
  say "Installing $* with apt"
  # First starts take turns: apt doesn't wait for another one, it fails.
  # The lock is closed to apt, whose new services would keep it.
  {
    flock 9
    apt-get update -qq >/dev/null 9<&-
    DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "$@" >/dev/null 9<&- ||
      { echo "apt couldn't install $*.$hint" >&2; exit 1; }
  } 9</var/lib/dpkg
}

need_node_packages() {
  local node least=v20.19
  node=$(node --version 2>/dev/null || echo none)
  [[ $node == v2[12].* ]] && least=v22.12
  if [ "$(printf '%s\n' "$least" "$node" | sort -V | head -n 1)" != "$least" ]; then
    echo "Install Node.js 20.19, 22.12 or newer, with npm. Installed: $node." >&2
    exit 1
  fi
  local stamp=node_modules/.orvel-lock wanted
  wanted=$(cat package-lock.json package.json */package.json | cksum)
  if [ ! -f "$stamp" ] || [ "$(cat "$stamp")" != "$wanted" ]; then
    say "Installing npm packages"
    # Unlike "npm ci" it leaves the packages alone that are there, also when there is no network. Each version of npm
    # would write the lock file in its own way, and ./run builds anew when that changes.
    npm install --no-save --include=dev --no-audit --no-fund --loglevel=error
    echo "$wanted" >"$stamp"
  fi
}
