# Sourced by ./play, ./test and ./bench: makes sure that the machine has what the client needs.
cd "$(dirname "${BASH_SOURCE[0]}")" || exit 1
export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1

# Not --version: that one already needs a library which may be missing.
if ! dotnet --list-sdks 2>/dev/null | grep -q '^10\.'; then
  echo "The .NET 10 SDK is needed: install it and start again." >&2
  exit 1
fi

# need FILE PACKAGE...: installs Debian packages when a library or program is missing.
need() {
  local wanted=$1
  shift
  command -v "$wanted" >/dev/null && return
  { /sbin/ldconfig -p 2>/dev/null || true; } | grep -q "$wanted" && return
  local as_root=()
  [ "$(id -u)" = 0 ] || as_root=(sudo -n)
  if command -v apt-get >/dev/null && "${as_root[@]}" true 2>/dev/null; then
    [ -n "${apt_updated:-}" ] || { "${as_root[@]}" apt-get update -qq >/dev/null && apt_updated=1; }
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "$@" >/dev/null && return
  fi
  echo "Missing: $wanted. On Debian: sudo apt-get install $*" >&2
  return 1
}

if [ "$(uname)" = Linux ]; then
  need libicuuc libicu-dev || exit 1
  need libfontconfig.so.1 libfontconfig1 || exit 1
  # The content build fetches the typefaces with it.
  [ -d artifacts/fonts ] || need npm npm || exit 1
  # Games are drawn by a browser; without one the client says so, and their tests are skipped.
  [ -n "$(command -v chromium chromium-browser google-chrome microsoft-edge)" ] || need chromium chromium || true
fi

# quiet COMMAND...: shows what the command says only when it fails.
quiet() {
  local output
  output=$("$@" 2>&1) && return
  echo "$output" >&2
  exit 1
}

# publish PROJECT FOLDER: a release build that is compiled ahead of time and starts in half the time.
publish() {
  quiet dotnet publish "$1" -o "$2" -c Release --no-self-contained -p:UseCurrentRuntimeIdentifier=true -p:PublishReadyToRun=true -v quiet
}
