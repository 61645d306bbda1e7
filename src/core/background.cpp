/*
 * Two worker threads take jobs from one queue and put what is to follow into a second one, which
 * deliver() empties on the thread that calls it. Each queue has its own mutex, and a counter of
 * unfinished jobs lets busy() see work that is in neither. The list of progress steps has no lock,
 * so onProgress() and progress() belong on the same thread.
 */
#include "core/background.h"

#include <atomic>
#include <condition_variable>
#include <deque>
#include <exception>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "core/log.h"

namespace background {

namespace {

constexpr int threadCount = 2;

struct Job {
    std::function<void()> work;
    std::function<void()> done;
};

class Workers {
public:
    Workers()
    {
        for (int n = 0; n < threadCount; ++n)
            threads.emplace_back([this] { serve(); });
    }

    ~Workers()
    {
        {
            // Set under the mutex, or a worker that has just found nothing to do could miss the
            // wake-up, sleep on and never be joined.
            const std::lock_guard lock(mutex);
            closing = true;
        }
        wake.notify_all();
        for (std::thread& thread : threads)
            thread.join();
    }

    void add(Job job)
    {
        {
            const std::lock_guard lock(mutex);
            jobs.push_back(std::move(job));
        }
        wake.notify_one();
    }

private:
    void serve()
    {
        std::unique_lock lock(mutex);
        while (true) {
            wake.wait(lock, [this] { return closing || !jobs.empty(); });
            // Closing goes before waiting jobs: those still queued are dropped, while the
            // destructor waits for those being carried out.
            if (closing)
                return;
            Job job = std::move(jobs.front());
            jobs.pop_front();
            // Unlocked meanwhile, so that the other worker can take a job and the work itself may
            // call run().
            lock.unlock();
            carryOut(std::move(job));
            lock.lock();
        }
    }

    static void carryOut(Job job);

    std::mutex mutex;
    std::condition_variable wake;
    std::deque<Job> jobs;
    bool closing = false;
    std::vector<std::thread> threads;
};

std::mutex resultsMutex;
std::vector<std::function<void()>> results;
std::atomic<int> jobsUnderWay = 0;

std::vector<std::function<void()>>& progressSteps()
{
    static std::vector<std::function<void()>> steps;
    return steps;
}

void Workers::carryOut(Job job)
{
    try {
        job.work();
    } catch (...) {
        // Errors are reported on the main thread, where their hook lives.
        post([failure = std::current_exception()] {
            errors::guard("background work", [&failure] { std::rethrow_exception(failure); });
        });
    }
    // What the work holds is freed here, what the result holds on the main thread.
    job.work = nullptr;
    if (job.done)
        post(std::move(job.done));
    // Lowered only after the posts: the other way round, busy() could find neither a job nor a
    // result in between.
    --jobsUnderWay;
}

}

void run(std::function<void()> work, std::function<void()> done)
{
    static Workers workers;
    // Counted before the job is queued, or a quick worker could lower the count first.
    ++jobsUnderWay;
    workers.add({std::move(work), std::move(done)});
}

void post(std::function<void()> result)
{
    const std::lock_guard lock(resultsMutex);
    results.push_back(std::move(result));
}

void deliver()
{
    progress();
    std::vector<std::function<void()>> arrived;
    {
        const std::lock_guard lock(resultsMutex);
        // Taken out so that they run without the lock: a result may call post(), which needs the
        // same mutex.
        arrived.swap(results);
    }
    for (const auto& result : arrived)
        errors::guard("background result", result);
}

void progress()
{
    for (const auto& step : progressSteps())
        step();
}

void onProgress(std::function<void()> step)
{
    progressSteps().push_back(std::move(step));
}

bool busy()
{
    const std::lock_guard lock(resultsMutex);
    return jobsUnderWay > 0 || !results.empty();
}

}
