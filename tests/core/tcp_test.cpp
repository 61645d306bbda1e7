/*
 * Checks TCP connections against real servers on the loopback. Each test gives its server a
 * function that plays the other side, connects to the server's port and compares what arrives.
 * Where the order of events matters, a promise holds the server back until the test has looked.
 * Such a promise is declared before the server, because the server's destructor joins the thread
 * that waits on it.
 */
#include "core/tcp.h"

#include <future>

#include <gtest/gtest.h>

#include "core/wait.h"
#include "support_network.h"

namespace {

// Reads until that much has come, or the connection is closed.
std::string readBytes(tcp::Connection& connection, std::size_t size)
{
    std::string bytes;
    // A single read may bring just a part, so the pieces are gathered. When the time runs out, the
    // incomplete text is returned and the caller's comparison fails.
    waitUntil(
        [&] {
            const tcp::Received received = connection.read();
            bytes += received.bytes;
            return bytes.size() >= size || received.closed;
        },
        5, {connection.descriptor()});
    return bytes;
}

bool closes(tcp::Connection& connection)
{
    return waitUntil([&] { return !connection.isOpen(); }, 5);
}

}

TEST(Tcp, WhatCameBeforeTheCloseIsDeliveredBeforeIt)
{
    // Holds back the second message, so that the reads in between surely find an open connection
    // with nothing to deliver.
    std::promise<void> sayGoodbye;
    LocalServer server([&](int socket) {
        sendAll(socket, "echo " + receive(socket, 4));
        sayGoodbye.get_future().wait();
        sendAll(socket, "goodbye");
    });
    const auto connection = tcp::connect("localhost", server.port());
    ASSERT_TRUE(connection);
    EXPECT_TRUE(connection->write("ping"));
    EXPECT_EQ(readBytes(*connection, 9), "echo ping");

    const tcp::Received nothingYet = connection->read();
    EXPECT_EQ(nothingYet.bytes, "");
    EXPECT_FALSE(nothingYet.closed);

    sayGoodbye.set_value();
    ASSERT_TRUE(waitUntil([&] { return connection->isOpen(); }, 1)); // looking takes nothing away
    // Gives both the goodbye and the close time to arrive, so that the next read meets them
    // together.
    sleepFor(0.05);
    EXPECT_EQ(readBytes(*connection, 7), "goodbye");
    EXPECT_TRUE(closes(*connection));
    // Asked twice, as the closed state has to last and not be reported just once.
    EXPECT_TRUE(connection->read().closed);
    EXPECT_TRUE(connection->read().closed);
}

TEST(Tcp, WritingToAClosedConnectionFailsAndLosesNothing)
{
    LocalServer server([](int socket) { sendAll(socket, "you logged in elsewhere"); });
    const auto connection = tcp::connect("127.0.0.1", server.port());
    ASSERT_TRUE(connection);
    // The server sends its line and closes at once; after this pause both should have arrived
    // before the first write.
    sleepFor(0.05);
    // The first write may still be taken by the system; no signal ends the program at the next ones.
    bool written = true;
    for (int attempt = 0; attempt < 50 && written; ++attempt) {
        written = connection->write("hello");
        sleepFor(0.002);
    }
    EXPECT_FALSE(written);
    EXPECT_FALSE(connection->isOpen());
    EXPECT_FALSE(connection->write("again"));
    // The failed writes must not cost the line that the server sent before it closed.
    EXPECT_EQ(connection->read().bytes, "you logged in elsewhere");
    EXPECT_TRUE(connection->read().closed);
}

TEST(Tcp, APeerThatDoesNotReadIsGivenUp)
{
    std::promise<void> done;
    LocalServer server([&](int) { done.get_future().wait(); });
    const auto connection = tcp::connect("127.0.0.1", server.port());
    ASSERT_TRUE(connection);
    // 64 MiB is meant to be more than the system buffers for a peer that never reads, so the write
    // has to stop at its limit of 0.2.
    EXPECT_FALSE(connection->write(std::string(64 << 20, 'x'), 0.2));
    EXPECT_FALSE(connection->isOpen());
    // Without this the server's destructor would wait forever for the connection's thread.
    done.set_value();
}

TEST(Tcp, ALongWriteArrivesWhole)
{
    constexpr std::size_t size = 8 << 20;
    // The server answers with the number of bytes it got: 8 << 20 is 8388608, hence the seven
    // characters read below.
    LocalServer server([&](int socket) { sendAll(socket, std::to_string(receive(socket, size).size())); });
    const auto connection = tcp::connect("127.0.0.1", server.port());
    ASSERT_TRUE(connection);
    EXPECT_TRUE(connection->write(std::string(size, 'x')));
    EXPECT_EQ(readBytes(*connection, 7), std::to_string(size));
}

TEST(Tcp, ServersAreReachedByAddressAndNameOrNotAtAll)
{
    LocalServer server([](int socket) { sendAll(socket, "6"); }, true);
    const auto connection = tcp::connect("::1", server.port());
    ASSERT_TRUE(connection);
    EXPECT_EQ(readBytes(*connection, 1), "6");
    // The server listens on the IPv6 loopback alone, so the name has to be tried there as well.
    EXPECT_TRUE(tcp::connect("localhost", server.port()));

    EXPECT_FALSE(tcp::connect("127.0.0.1", 1));
    EXPECT_FALSE(tcp::connect("no.such.host.invalid", 7100, 1));
    // The address is the one that worked above, so the failure can come from nothing but this
    // call.
    tcp::failNext();
    EXPECT_FALSE(tcp::connect("::1", server.port()));
}

TEST(Tcp, TestsCanRedirectEveryConnection)
{
    LocalServer server([](int socket) { sendAll(socket, "here"); });
    tcp::redirectTo(server.port());
    const auto connection = tcp::connect("game.example", 7100);
    // Undone before the first assertion, which could otherwise leave the test early with the
    // redirection still on for later ones.
    tcp::redirectTo(0);
    ASSERT_TRUE(connection);
    EXPECT_EQ(readBytes(*connection, 4), "here");
}
