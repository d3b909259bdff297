#pragma once

#include "engine/routines/routine.h"

// One flow of control through a routine or task and the routines that it waits for.
class Strand : public std::enable_shared_from_this<Strand> {
public:
    explicit Strand(Routine routine);          // a routine, which the strand keeps
    explicit Strand(std::coroutine_handle<> task);  // a task, whose frame the strand keeps until the task has ended
    ~Strand();

    void Resume();                  // from where it waits
    void Stop();
    bool HasEnded() const { return ended; }
    void TaskHasEnded() { task = nullptr, Finish(); }
    void RethrowError();
    Identity* HostOfRoutine() const { return routine.handle.promise().host; }

    static void Enlist(std::shared_ptr<Strand> strand);  // from now on the frame loop resumes it

    Wait wait;
    std::coroutine_handle<> at;     // where it waits
    uint64_t host = 0;              // the component with whose object it ends; 0 for none
    std::string name;               // of the host, for the log
    bool byHand = false;

private:
    void Finish();

    Routine routine;
    std::coroutine_handle<> task;
    bool running = false, stopped = false, ended = false;
};
