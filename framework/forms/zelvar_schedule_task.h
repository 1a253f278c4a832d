#pragma once

// A form whose work can be done later or repeatedly, as a task that the host schedules.
class IZelvarScheduleTask {
public:
    virtual ~IZelvarScheduleTask() = default;
};
