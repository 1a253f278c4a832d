#pragma once

#include "platform/runtime/variant.h"

class QIODevice;

enum class BlobDirection { Read = 0, Write = 1 };

// Moves a blob between the stream and one field of the row that the select gives, on a connection of its own:
// "SELECT * FROM RAPORTASLAK WHERE INCKEYNO = 5". The stream then stands at its start. False when there is no such
// row or the transfer failed.
bool TransferBlobField(const QString& select, const QString& field, QIODevice* stream, BlobDirection direction);

// A text that a blob column holds: the value to be stored, null for a blank one, and the text of what was read. On a
// server the suite's other programs store and read it too.
Variant TextToBlob(const QString& text);
QString BlobToText(const Variant& value);
