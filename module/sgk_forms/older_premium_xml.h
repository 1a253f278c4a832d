#pragma once

#include "module/sgk_forms/older_premium_month.h"
#include "platform/services/xml.h"

// The e-declaration up to September 2008: one file for all companies, under the SGK number of the first one.
class OlderPremiumXml {
public:
    OlderPremiumXml(const OlderPremiumOptions& options, const TDataSet& company);

    // Adds up to three rows with this sequence number: for ordinary days, for mining days, and for leave that isn't
    // covered by a remission.
    void Add(const OlderPremiumMonth& month, int number);

    const XmlDocument Document;

private:
    XmlElement AddInsuredXmlRow(const OlderPremiumMonth& month, int number, const QString& law, const QString& kind,
                                DaysAndEarnings declared);
    void AddLeave(const XmlElement& row, DaysAndEarnings leave) const;

    const OlderPremiumOptions& options_;
};
