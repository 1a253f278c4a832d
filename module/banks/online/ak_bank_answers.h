#pragma once

#include "platform/services/xml.h"

// Akbank's answers to the three queries, as answer packets.
namespace AkBankAnswers {

QString ConvertCekAkibetAnswer(const XmlElement& root);
QString ConvertFirmaCekleriAnswer(const XmlElement& root);
QString ConvertOdemeAkibetAnswer(const XmlElement& root);

}  // namespace AkBankAnswers
