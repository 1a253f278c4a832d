#pragma once

#include "platform/components/form_parser.h"

// Replaces the short forms that a resource may contain by the long ones, before the build or FormReader sees it.
//   object Kimlik: TGroupBox
//     DataSource = Sicil_ds    // for everything below that has a DataField and no DataSource of its own
//     Each.Letters = 20        // for each control directly below that doesn't set it itself
//     object adi: TDBNEdit
//       Label = 'Adı'          // adds the TLabel adi_L before it; Label.Tag, Label.Name etc. are that label's
//       DataField = 'ADI'
//       Beside = True          // puts a field and its label beside the pair before them
//       DisplayOnly = True     // read-only, grey, and skipped by Tab
//     end
//   end
// Raises EFormError, whose message calls the text `file`.
void ExpandShorthand(FormObject& root, const QString& file);
