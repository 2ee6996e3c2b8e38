#!/bin/sh
# Installs the build into a new folder, and asks its caches what the desktop would ask them.
# usage: installed.sh CMAKE BUILD_FOLDER
set -eux
prefix=$(mktemp -d)
trap 'rm -rf "$prefix"' EXIT
# Not "cmake --install", which would write over the record of a real installation.
"$1" -DCMAKE_INSTALL_PREFIX="$prefix" -P "$2/src/voxari/cmake_install.cmake" >/dev/null
cd "$prefix"
desktop-file-validate share/applications/voxari.desktop
bin/voxari-launch --help >/dev/null
! env -u DISPLAY -u WAYLAND_DISPLAY -u QT_QPA_PLATFORM bin/voxari 2>errors
test "$(wc -l <errors)" = 1  # there is no display
test -f share/voxari/resources/AudioGraph.xml
for pack in olvexamp olvexdistortion; do
    grep -qF "application/x-$pack:*.$pack" share/mime/globs2
done
for type in application/x-voxari-song application/x-olvexamp application/x-olvexdistortion x-scheme-handler/dedevezi; do
    grep -qx "$type=voxari.desktop;" share/applications/mimeinfo.cache
done
# "Open with" offers Voxari for songs; it doesn't become the program that opens them by itself.
for type in audio/mpeg audio/mp4 audio/x-aiff audio/x-wav audio/flac audio/ogg audio/x-ms-wma; do
    grep -qx "$type application/x-voxari-song" share/mime/subclasses
done
test -z "$(grep "^audio/" share/applications/mimeinfo.cache)"
mkdir share/voxari/Preset  # of a player who installs below ~/.local
"$(dirname "$0")/../../cmake/uninstall" "$prefix"
rmdir share/voxari/Preset share/voxari
test -z "$(find . -name '*oxari*')"
