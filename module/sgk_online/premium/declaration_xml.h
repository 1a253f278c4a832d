#pragma once

#include "module/sgk_online/premium/declaration_data.h"
#include "platform/services/xml.h"

// The institution's XML of the monthly declaration.

XmlDocument DeclarationXml(const TAYLIKBILDIRGELERData& data);

// Its pieces, for a declaration with other rows.
XmlDocument NewDeclarationXml(const TISYERIData& workplace, const TBORDROData& period);
XmlElement FindDeclarationNode(const XmlElement& root, const QString& lawCode, const QString& documentKind);
// A new SIGORTALI at the end of the document of that kind and law, which is opened for its first row.
XmlElement AddRowToDocument(const XmlElement& root, const QString& lawCode, const QString& documentKind);
