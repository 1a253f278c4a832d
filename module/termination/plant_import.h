#pragma once

#include <QStringList>

class BatchRun;

// One customer keeps the employees of his two plants in a database of his own. The current company may be one of these
// plants.

// The sorted numbers of the plant's employees; none if the current company is no plant.
QStringList PlantPersonNumbers();

struct PlantImport {
    QString first, last;           // employee numbers; empty for no limit
    bool updatesExisting = false;  // also updates employees who already have a card
};
// Imports the plant's employees. The run's notes name those with a locked card or without a kind of wage, who are
// skipped.
void ImportPlant(BatchRun& run, const PlantImport& import);
