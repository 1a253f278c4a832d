#pragma once

#include "platform/services/xml.h"

// Convert Akbank's answers to its three queries into answer packets.
namespace AkBankAnswers {

QString ConvertCekAkibetAnswer(const XmlElement& root);
QString ConvertFirmaCekleriAnswer(const XmlElement& root);
QString ConvertOdemeAkibetAnswer(const XmlElement& root);

}  // namespace AkBankAnswers
