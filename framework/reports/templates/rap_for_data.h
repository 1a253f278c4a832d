#pragma once

#include <QByteArray>

#include "platform/runtime/text.h"

class TXQuery;

// RAPFORDATA, which all companies share, has the selection of each template as a blob.

QString RapForDataTable();
QString GetRapForDataCompany();

// Moves the blob of the row of that condition, on a connection of its own with the query's login. Writing stores the
// prefix and the data, and empties both; reading leaves the data as it is when there is no such row.
void RapForDataBlob(const QString& condition, const QString& field, TXQuery& login, bool clearsYtl4, QByteArray* prefix,
                    bool writes, QByteArray& data);
