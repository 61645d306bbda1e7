#include "core/secret_service.h"

#include <cstdlib>
#include <memory>

#include <libsecret/secret.h>
#include <unistd.h>

#include "core/log.h"

namespace secretService {

namespace {

constexpr gint64 longestAnswer = 1'500'000; // microseconds, for all that is asked

const SecretSchema schema = [] {
    SecretSchema result{};
    result.name = "club.credentials";
    result.attributes[0] = {"entry", SECRET_SCHEMA_ATTRIBUTE_STRING};
    return result;
}();

struct FreeObject {
    void operator()(gpointer object) const { g_object_unref(object); }
};
template <class Type> using Object = std::unique_ptr<Type, FreeObject>;

struct FreeObjects {
    void operator()(GList* list) const { g_list_free_full(list, g_object_unref); }
};
using Objects = std::unique_ptr<GList, FreeObjects>;

// Waits for answers on a loop of its own. One that comes too late finds nobody: the loop has ended, and what
// belongs to it is never freed.
class Wait {
public:
    Wait()
        : context(g_main_context_new())
        , end(g_get_monotonic_time() + longestAnswer)
    {
        g_main_context_push_thread_default(context);
    }
    ~Wait()
    {
        g_main_context_pop_thread_default(context);
        if (!isLate)
            g_main_context_unref(context);
    }
    Wait(const Wait&) = delete;
    Wait& operator=(const Wait&) = delete;

    using Result = Object<GAsyncResult>;
    // Begins a call with what has to be given to it. Nothing when it isn't answered in time.
    template <class Call> Result operator()(const Call& call)
    {
        if (isLate)
            return nullptr;
        auto* const answer = new Result;
        call(&Wait::keep, answer);
        GSource* const alarm = g_timeout_source_new(10);
        g_source_set_callback(
            alarm, [](gpointer) -> gboolean { return G_SOURCE_CONTINUE; }, nullptr, nullptr);
        g_source_attach(alarm, context);
        while (!*answer && g_get_monotonic_time() < end)
            g_main_context_iteration(context, TRUE);
        g_source_destroy(alarm);
        g_source_unref(alarm);
        isLate = !*answer;
        return isLate ? nullptr : std::move(*std::unique_ptr<Result>(answer));
    }

private:
    static void keep(GObject*, GAsyncResult* result, gpointer answer)
    {
        static_cast<Result*>(answer)->reset(static_cast<GAsyncResult*>(g_object_ref(result)));
    }

    GMainContext* context;
    gint64 end;
    bool isLate = false;
};

// Asking without a session bus would start one.
bool hasSessionBus()
{
    if (std::getenv("DBUS_SESSION_BUS_ADDRESS"))
        return true;
    const char* folder = std::getenv("XDG_RUNTIME_DIR");
    return folder && access((std::string(folder) + "/bus").c_str(), F_OK) == 0;
}

Object<SecretService> connect(Wait& wait)
{
    const auto flags = SecretServiceFlags(SECRET_SERVICE_OPEN_SESSION | SECRET_SERVICE_LOAD_COLLECTIONS);
    const Wait::Result answer = wait(
        [&](GAsyncReadyCallback done, gpointer data) { secret_service_get(flags, nullptr, done, data); });
    return Object<SecretService>(answer ? secret_service_get_finish(answer.get(), nullptr) : nullptr);
}

// Some keyrings don't tell what is in them while they are locked.
bool isOpen(SecretService& service)
{
    const Objects collections(secret_service_get_collections(&service));
    for (const GList* at = collections.get(); at; at = at->next)
        if (secret_collection_get_locked(static_cast<SecretCollection*>(at->data)))
            return false;
    return true;
}

// None when it doesn't answer.
std::unique_ptr<Objects> find(Wait& wait, SecretService& service)
{
    const std::unique_ptr<GHashTable, decltype(&g_hash_table_unref)> any(
        g_hash_table_new(g_str_hash, g_str_equal), g_hash_table_unref);
    const auto flags
        = SecretSearchFlags(SECRET_SEARCH_ALL | SECRET_SEARCH_LOAD_SECRETS); // and unlocks nothing
    const Wait::Result answer = wait([&](GAsyncReadyCallback done, gpointer data) {
        secret_service_search(&service, &schema, any.get(), flags, nullptr, done, data);
    });
    GError* error = nullptr;
    GList* const items = answer ? secret_service_search_finish(&service, answer.get(), &error) : nullptr;
    const bool failed = !answer || error;
    g_clear_error(&error); // it may name the key, so it isn't logged
    return failed ? nullptr : std::make_unique<Objects>(items);
}

// By the call itself: the library's would show what the keyring may want to ask the user. Then the secret
// stays.
void remove(Wait& wait, SecretItem& item)
{
    GDBusProxy* const proxy = G_DBUS_PROXY(&item);
    const Wait::Result answer = wait([&](GAsyncReadyCallback done, gpointer data) {
        g_dbus_proxy_call(proxy, "Delete", nullptr, G_DBUS_CALL_FLAGS_NONE, -1, nullptr, done, data);
    });
    GVariant* const reply = answer ? g_dbus_proxy_call_finish(proxy, answer.get(), nullptr) : nullptr;
    if (reply)
        g_variant_unref(reply);
}

bool moveItem(Wait& wait, SecretItem& item, const Take& take)
{
    SecretValue* const value = secret_item_get_secret(&item);
    if (!value)
        return false;
    gsize size = 0;
    const gchar* const bytes = secret_value_get(value, &size);
    const std::string secret(bytes, size);
    secret_value_unref(value);
    GHashTable* const attributes = secret_item_get_attributes(&item);
    const auto* const entry = static_cast<const char*>(g_hash_table_lookup(attributes, "entry"));
    const std::string key = entry ? entry : "";
    g_hash_table_unref(attributes);
    if (!take(key, secret))
        return false;
    remove(wait, item);
    return true;
}

}

bool moveOut(const Take& take)
{
    if (!hasSessionBus())
        return false;
    Wait wait;
    const Object<SecretService> service = connect(wait);
    if (!service || !isOpen(*service)) {
        logging::write("no open keyring");
        return false;
    }
    const std::unique_ptr<Objects> items = find(wait, *service);
    bool isAll = items != nullptr;
    for (const GList* at = items ? items->get() : nullptr; at; at = at->next)
        isAll = moveItem(wait, *static_cast<SecretItem*>(at->data), take) && isAll;
    return isAll;
}

}
