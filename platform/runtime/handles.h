#pragma once

#include <QtGlobal>

class TObject;

// Object references that travel as 32-bit numbers (messages, scripts, settings) are handles from one table.
// A handle whose object is gone answers null; numbers are not reused while the process lives.
qint32 HandleOf(TObject* object);  // 0 for none; the same object keeps its handle
TObject* ObjectOf(qint32 handle);

template <class T>
T* ObjectOf(qint32 handle) {
    return dynamic_cast<T*>(ObjectOf(handle));
}
