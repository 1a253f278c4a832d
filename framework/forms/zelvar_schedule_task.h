#pragma once

// A form whose work can be done later and again, as a task that the host plans.
class IZelvarScheduleTask {
public:
    virtual ~IZelvarScheduleTask() = default;
};
