#pragma once

#include "platform/components/form_parser.h"

// Writes out what a resource may say in short. The build and the reader both see the long form only.
//
//   object Kimlik: TGroupBox
//     DataSource = Sicil_ds    // for everything below that has a DataField and no source of its own
//     Each.Letters = 20        // for each control directly below that doesn't say it itself
//     object adi: TDBNEdit
//       Label = 'Adı'          // a TLabel before it, adi_L; Label.Tag, Label.Name and so on are the label's
//       DataField = 'ADI'
//       Beside = True          // of a field with a label: the two stand beside the pair before them
//       DisplayOnly = True     // read-only, grey, and passed over by Tab
//     end
//   end
//
// Raises EFormError; `file` is what it calls the text.
void ExpandShorthand(FormObject& root, const QString& file);
