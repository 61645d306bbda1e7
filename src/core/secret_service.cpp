#include "core/secret_service.h"

#include <cstdlib>
#include <functional>
#include <string>

#include <libsecret/secret.h>
#include <unistd.h>

namespace secretService {

namespace {

constexpr guint longestAnswer = 1500; // milliseconds

// Once it kept the player waiting it is left alone for the rest of the run.
bool answersInTime = true;

const SecretSchema schema = [] {
    SecretSchema result{};
    result.name = "club.credentials";
    result.attributes[0] = {"entry", SECRET_SCHEMA_ATTRIBUTE_STRING};
    return result;
}();

// One call and its answer, waited for on a loop of its own.
class Call {
public:
    Call()
        : context(g_main_context_new())
        , cancellable(g_cancellable_new())
    {
        g_main_context_push_thread_default(context);
    }
    ~Call()
    {
        if (result)
            g_object_unref(result);
        g_main_context_pop_thread_default(context);
        g_object_unref(cancellable);
        g_main_context_unref(context);
    }
    Call(const Call&) = delete;
    Call& operator=(const Call&) = delete;

    static void answered(GObject*, GAsyncResult* answer, gpointer self)
    {
        static_cast<Call*>(self)->result = static_cast<GAsyncResult*>(g_object_ref(answer));
    }

    GAsyncResult* wait()
    {
        GSource* alarm = g_timeout_source_new(longestAnswer);
        g_source_set_callback(alarm, &Call::timedOut, this, nullptr);
        g_source_attach(alarm, context);
        while (!result)
            g_main_context_iteration(context, TRUE);
        g_source_destroy(alarm);
        g_source_unref(alarm);
        return result;
    }

    GMainContext* context;
    GCancellable* cancellable;

private:
    // A cancelled call still answers, with an error.
    static gboolean timedOut(gpointer self)
    {
        answersInTime = false;
        g_cancellable_cancel(static_cast<Call*>(self)->cancellable);
        return G_SOURCE_REMOVE;
    }

    GAsyncResult* result = nullptr;
};

// Answers whether there was none, and frees it. What went wrong may name the key, so it isn't logged.
bool noError(GError* error)
{
    if (!error)
        return true;
    g_error_free(error);
    return false;
}

}

bool isAvailable()
{
    if (!answersInTime)
        return false;
    // Asking without a session bus would start one.
    if (std::getenv("DBUS_SESSION_BUS_ADDRESS"))
        return true;
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    return folder && access((std::string(folder) + "/bus").c_str(), F_OK) == 0;
}

std::optional<std::string> get(const std::string& key)
{
    Call call;
    secret_password_lookup(&schema, call.cancellable, &Call::answered, &call, "entry", key.c_str(), nullptr);
    GError* error = nullptr;
    gchar* found = secret_password_lookup_finish(call.wait(), &error);
    std::optional<std::string> secret;
    if (noError(error) && found)
        secret = found;
    secret_password_free(found);
    return secret;
}

bool set(const std::string& key, const std::string& secret)
{
    Call call;
    secret_password_store(&schema, SECRET_COLLECTION_DEFAULT, key.c_str(), secret.c_str(), call.cancellable,
        &Call::answered, &call, "entry", key.c_str(), nullptr);
    GError* error = nullptr;
    const bool stored = secret_password_store_finish(call.wait(), &error);
    return noError(error) && stored;
}

bool remove(const std::string& key)
{
    Call call;
    secret_password_clear(&schema, call.cancellable, &Call::answered, &call, "entry", key.c_str(), nullptr);
    GError* error = nullptr;
    secret_password_clear_finish(call.wait(), &error);
    return noError(error);
}

}
