#pragma once

#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>
#include <functional>
#include <future>
#include <memory>

#include "engine/base/event_loop.h"
#include "engine/base/held_clock.h"

namespace qn {

/// Work that waits for the disk, on another thread, and then `done` on the event loop. The work must not throw, nor
/// log. A held clock waits for it.
template <class Work>
auto runInBackground(Work work, std::function<void()> done) {
  return std::async(std::launch::async, [work = std::move(work), done = std::move(done),
                                         awaited = std::make_unique<OutsideWork>()]() mutable {
    auto result = work();
    boost::asio::post(EventLoop::the().sockets(), [done = std::move(done), awaited = std::move(awaited)] { done(); });
    return result;
  });
}

}  // namespace qn
