#pragma once

#include "module/sgk_online/premium/declaration_data.h"
#include "platform/services/xml.h"

// Makes the XML file of the monthly declaration to SGK.

XmlDocument DeclarationXml(const TAYLIKBILDIRGELERData& data);

// Parts of that XML. The declaration for older months uses them too, with rows of its own.
XmlDocument NewDeclarationXml(const TISYERIData& workplace, const TBORDROData& period);
XmlElement FindDeclarationNode(const XmlElement& root, const QString& lawCode, const QString& documentKind);
// Adds an empty SIGORTALI element at the end of the document of this kind and law. The document is created with its
// first row.
XmlElement AddRowToDocument(const XmlElement& root, const QString& lawCode, const QString& documentKind);
