#pragma once

#include <QByteArray>

#include "platform/runtime/text.h"

class TXQuery;

// The table RAPFORDATA, which all companies share, stores the selection of each template as a blob.

QString RapForDataTable();
QString GetRapForDataCompany();

// Reads or writes the blob `field` of the row that meets `condition`, on a separate connection with the login of the
// query `login`. Writing stores `prefix` and then `data`, and empties both. Reading leaves `data` unchanged if there is
// no such row.
void RapForDataBlob(const QString& condition, const QString& field, TXQuery& login, bool clearsYtl4, QByteArray* prefix,
                    bool writes, QByteArray& data);
