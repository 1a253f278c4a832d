#pragma once

#include "framework/reports/templates/dinamik_tarih.h"

class TComponent;
class TOnSorguForm;

// The dates of a pre-query form that can follow the calendar: its date controls and its restrictions on days.

TRaporTaslakDinamikTarihList ListDateFields(TOnSorguForm& form);
// Gives them today's values. A restriction whose line is another one by now is left alone. Raises a warning.
void UpdateDinamikTarihFields(TOnSorguForm& form, const TRaporTaslakDinamikTarihList& dates);
QString GetControlDescription(const TComponent& control);
