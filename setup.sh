# Sourced by ./play, ./test and ./bench: makes sure that the machine has what the client needs.
cd "$(dirname "${BASH_SOURCE[0]}")" || exit 1
export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1

# One build at a time: whoever starts meanwhile waits for it, and finds it done. set_out lets the next one in.
if ! { mkdir -p artifacts && exec 9>artifacts/lock; } 2>/dev/null; then
  echo "To build here you must be able to write in $PWD: clone the repository into a folder of your own, or make this one yours: sudo chown -R $(id -un) '$PWD'" >&2
  # What somebody else has built can be played all the same.
  if [ "${0##*/}" = play ] && [ -e artifacts/played ]; then exec dotnet artifacts/program/pellora.dll "$@"; fi
  exit 1
fi
if command -v flock >/dev/null && ! flock -w 1 9; then
  echo "Waiting for another build."
  flock 9
fi

# set_out PROGRAM...: ends the preparations and becomes the program.
set_out() {
  exec 9>&-
  exec "$@"
}

# Not --version: that one already needs a library which may be missing.
if ! dotnet --list-sdks 2>/dev/null | grep -q '^10\.'; then
  echo "The .NET 10 SDK is needed: install it and start again." >&2
  exit 1
fi

needed=() useful=()

# need FILE PACKAGE notes a library or program that nothing runs without, want one that only something lacks.
need() { has "$1" || needed+=("$2"); }
want() { has "$1" || useful+=("$2"); }
has() {
  command -v "$1" >/dev/null || { /sbin/ldconfig -p 2>/dev/null || true; } | grep -q "$1"
}

# Installs what was noted, or says how to.
install_missing() {
  # The bash of macOS takes an empty list for an unset one.
  [ $((${#needed[@]} + ${#useful[@]})) = 0 ] && return
  local missing=(${needed[@]+"${needed[@]}"} ${useful[@]+"${useful[@]}"}) as_root=()
  [ "$(id -u)" = 0 ] || as_root=(sudo -n)
  if command -v apt-get >/dev/null && "${as_root[@]}" true 2>/dev/null; then
    echo "Installing ${missing[*]}"
    "${as_root[@]}" apt-get update -qq >/dev/null &&
      "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null && return
  fi
  echo "This machine lacks something. On Debian: sudo apt-get install ${missing[*]}" >&2
  [ ${#needed[@]} = 0 ] || exit 1
}

if [ "$(uname)" = Linux ]; then
  need libicuuc libicu-dev
  need libfontconfig.so.1 libfontconfig1
  # The content build fetches the typefaces with it.
  [ -d artifacts/fonts ] || need npm npm
  # Games are drawn by a browser; without one the client says so, and their tests are skipped.
  [ -n "$(command -v chromium chromium-browser google-chrome microsoft-edge)" ] || want chromium chromium
fi

# quiet COMMAND...: shows what the command says only when it fails. The compiler stays behind, and must not keep the lock.
quiet() {
  local output
  output=$("$@" 2>&1 9>&-) && return
  echo "$output" >&2
  exit 1
}

# changed PLACE...: something there is newer than $stamp, the last build. Whoever deletes a file changes its folder.
changed() {
  [ ! -e "$stamp" ] || [ -n "$(find "$@" \( -name bin -o -name obj \) -prune -o -newer "$stamp" -print -quit)" ]
}

# build PROJECT [SWITCH...]: a release build. "dotnet build" makes the same, but leaves two empty folders in /tmp each time.
build() {
  quiet dotnet msbuild "$@" -nologo -verbosity:quiet -p:Configuration=Release
}

# build_options PROJECT: what all builds that are not tests share, so that nothing is compiled twice.
build_options() {
  echo "-p:SelfContained=false -p:UseCurrentRuntimeIdentifier=true -p:PublishReadyToRun=true -p:ForPlaying=true"
  # Packages are looked up only when a project could want others.
  local packages
  packages=$(find artifacts/build -ipath "artifacts/build/$1/obj/project.assets.json" 2>/dev/null || true)
  if [ -z "$packages" ] || [ -n "$(find Directory.* ./*/*.csproj -newer "$packages")" ]; then echo "-restore"; fi
}

# publish PROJECT FOLDER: a release build that is compiled ahead of time and starts in half the time.
publish() {
  build "$1" -target:Publish -p:_IsPublishing=true -p:PublishDir="$PWD/$2/" $(build_options "$1")
}
