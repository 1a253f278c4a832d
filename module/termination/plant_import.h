#pragma once

#include <QStringList>

class BatchRun;

// One customer keeps the people of his two plants in a database of his own. The current company stands for one of them.

// In their order; none for a company that is no plant.
QStringList PlantPersonNumbers();

struct PlantImport {
    QString first, last;           // numbers; empty for no bound
    bool updatesExisting = false;  // also those who have a card
};
// The run's notes name those who were left out.
void ImportPlant(BatchRun& run, const PlantImport& import);
