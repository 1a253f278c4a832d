#pragma once

#include "framework/reports/templates/dinamik_tarih.h"

class TComponent;
class TOnSorguForm;

// Lists the dates of a selection form that can follow the calendar: its date controls and its restrictions on days.

TRaporTaslakDinamikTarihList ListDateFields(TOnSorguForm& form);
// Sets the dates to their values for today. Skips a restriction if its line has another caption now. Raises a warning
// on failure.
void UpdateDinamikTarihFields(TOnSorguForm& form, const TRaporTaslakDinamikTarihList& dates);
QString GetControlDescription(const TComponent& control);
