/*
 * Presents a field's value as a byte stream without a buffer of its own: each read and write goes
 * straight to the field.
 */
#include "framework/data/zel_blob_stream.h"

#include <algorithm>

TZelBlobStream::TZelBlobStream(TField* Field, TBlobStreamMode Mode) : FField(Field) {
    QIODevice::open(Unbuffered | (Mode == bmRead ? ReadOnly : Mode == bmWrite ? WriteOnly : ReadWrite));
    if (Mode == bmWrite) FField->Clear();
}

QByteArray TZelBlobStream::Content() const { return FField->IsNull() ? QByteArray() : FField->Value().ToBytes(); }

qint64 TZelBlobStream::readData(char* data, qint64 most) {
    const QByteArray piece = Content().mid(pos(), most);
    std::ranges::copy(piece, data);
    return piece.size();
}

qint64 TZelBlobStream::writeData(const char* data, qint64 count) {
    // Cuts or zero-pads the value to the position, then appends: writing "XY" at 2 into "abcdef"
    // gives "abXY".
    if (count > 0) FField->SetValue(Content().leftJustified(pos(), '\0', true).append(data, count));
    return count;
}
