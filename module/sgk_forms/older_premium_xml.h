#pragma once

#include "module/sgk_forms/older_premium_month.h"
#include "platform/services/xml.h"

// The e-declaration up to September 2008: one file, under the number of the first workplace.
class OlderPremiumXml {
public:
    OlderPremiumXml(const OlderPremiumOptions& options, const TDataSet& company);

    // Up to three rows of that number: ordinary days, mining days, and leave that a remission leaves out.
    void Add(const OlderPremiumMonth& month, int number);

    const XmlDocument Document;

private:
    XmlElement AddInsuredXmlRow(const OlderPremiumMonth& month, int number, const QString& law, const QString& kind,
                                DaysAndEarnings declared);
    void AddLeave(const XmlElement& row, DaysAndEarnings leave) const;

    const OlderPremiumOptions& options_;
};
