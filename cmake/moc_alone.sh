#!/bin/sh
# Runs Qt's moc without the include folders; CMake fills in its path. Moc doesn't need the included headers. Reading
# them would take thirty times as long, and again after each change to one of them.
for argument; do
  shift
  case $argument in -I*) ;; *) set -- "$@" "$argument" ;; esac
done
exec "@MOC@" "$@"
