#pragma once

#include "platform/runtime/variant.h"

class QIODevice;

enum class BlobDirection { Read = 0, Write = 1 };

// Copies a blob between `stream` and a field of the row that `select` returns, for example "SELECT * FROM RAPORTASLAK
// WHERE INCKEYNO = 5". Opens a connection for that. Afterwards the stream is at its start. Returns false when there is
// no such row or the transfer failed.
bool TransferBlobField(const QString& select, const QString& field, QIODevice* stream, BlobDirection direction);

// Convert a text to the value that a blob column stores (null for a blank text), and such a value back to its text. On
// a server the suite's other programs read and write the same values.
Variant TextToBlob(const QString& text);
QString BlobToText(const Variant& value);
