/*
 * Runs HTTP requests through libcurl's multi interface, stepped from the game's frames. Each
 * request is a Transfer with its own easy handle, and all of them share the multi handle in
 * Connections. Run starts a transfer and steps the shared handle once a frame until its own is
 * done; a step can also finish transfers that other routines wait for. Transfers hold Connections
 * by shared_ptr, so the multi handle outlives each of them.
 */
#include "net/HttpClient.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include <chrono>
#include <curl/curl.h>
#include <map>

using Failure = HttpReply::Failure;

// For so long, a host whose name could not be resolved counts as offline. Without this, a start without a network would wait for each
// request.
static constexpr double offlineFor = 30;

namespace
{
// Decides whether an address may be used, with the URL parser of the library that sends the
// request. Text that cannot be parsed, such as one without a scheme, leaves the host empty and
// `allowed` false.
struct Url
{
    std::string host;
    bool allowed = false;

    explicit Url(const std::string &text)
    {
        const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
        if(curl_url_set(url.get(), CURLUPART_URL, text.c_str(), 0) != CURLUE_OK)
            return;
        const auto part = [&](CURLUPart which) {
            // Stays null if the address lacks this part. Otherwise libcurl allocates the string,
            // and it has to be released with curl_free.
            char *value = nullptr;
            curl_url_get(url.get(), which, &value, 0);
            const std::string copy = value ? value : "";
            curl_free(value);
            return copy;
        };
        host = part(CURLUPART_HOST);
        allowed = part(CURLUPART_SCHEME) == "https" || (part(CURLUPART_SCHEME) == "http" && (host == "127.0.0.1" || host == "localhost"));
    }
};
}

struct HttpClient::Connections
{
    Connections()
    {
        // A static local, so the library is set up once per process however many clients there
        // are.
        static const CURLcode once = curl_global_init(CURL_GLOBAL_DEFAULT);
        (void)once;
        multi = curl_multi_init();
        // Further transfers wait inside libcurl for a free connection, while their time limit in
        // Run is already counting.
        curl_multi_setopt(multi, CURLMOPT_MAX_TOTAL_CONNECTIONS, 4L);
    }
    ~Connections() { curl_multi_cleanup(multi); }

    int Step(); // returns the number of transfers that are still running
    CURLM *multi;
    std::map<std::string, double> offlineUntil; // by host
    // Keeps the message about a refused address to one per client instead of one per request.
    bool toldRefusal = false;
};

// One request from its setup to its reply. It must not move in memory, because libcurl keeps
// pointers to it and to its strings.
class HttpClient::Transfer
{
public:
    Transfer(std::shared_ptr<Connections> connections, std::string address, std::size_t limit)
        : connections(std::move(connections)), address(std::move(address)), limit(limit), handle(curl_easy_init())
    {
        // The parameter has been moved from by now, so the member is read.
        const Url url(this->address);
        host = url.host;
        const auto offline = this->connections->offlineUntil.find(host);
        if(!url.allowed)
        {
            if(!std::exchange(this->connections->toldRefusal, true))
                Log::Error("\"{0}\" is not used as a server: only https, or http to this computer (127.0.0.1 or localhost)", host);
            // The transfer can be finished before it starts. Start then does nothing, and Run
            // passes on the failure in the next frame.
            Finish(Failure::Refused);
        }
        else if(offline != this->connections->offlineUntil.end() && Scheduler::Current().RealNow() < offline->second)
            Finish(Failure::NotSent);

        Set(CURLOPT_URL, this->address.c_str());
        // Step gets from the easy handle back to its Transfer through this pointer.
        Set(CURLOPT_PRIVATE, this);
        Set(CURLOPT_WRITEFUNCTION, &Transfer::Receive);
        Set(CURLOPT_WRITEDATA, this);
        // Keeps libcurl from using signals, which would affect the whole process.
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_NOPROXY, "127.0.0.1,localhost");
        Set(CURLOPT_PROTOCOLS_STR, "http,https"); // redirects are not followed
        // A header without a value removes the one that libcurl may add to larger uploads, which
        // would make it wait for the server's consent before it sends the body.
        headers = curl_slist_append(headers, "Expect:");
        headers = curl_slist_append(headers, "Content-Type: application/octet-stream");
        // libcurl does not copy the list, so the destructor frees it only after the handle.
        Set(CURLOPT_HTTPHEADER, headers);
    }
    ~Transfer()
    {
        // The multi handle must let go of the easy handle before that is cleaned up. This also
        // cancels a transfer whose routine is destroyed early.
        if(started)
            curl_multi_remove_handle(connections->multi, handle);
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
    }
    Transfer(const Transfer &) = delete;

    void Post(std::string bytes)
    {
        // libcurl reads the bytes from this member during the transfer without copying them, so
        // they must stay unchanged until the end.
        body = std::move(bytes);
        Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body.size()));
        Set(CURLOPT_POSTFIELDS, body.data());
    }
    void Start()
    {
        if(done)
            return;
        started = true;
        curl_multi_add_handle(connections->multi, handle);
        // Begins the request at once instead of in the next frame.
        connections->Step();
    }

    void Finish(Failure failure)
    {
        reply.failure = failure;
        // A failed request passes on neither a status nor the part of the body that had already
        // arrived.
        if(failure != Failure::None)
        {
            reply.status = 0;
            reply.body.clear();
        }
        done = true;
    }
    void Finish(CURLcode result)
    {
        if(result == CURLE_OK)
        {
            long status = 0;
            curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
            reply.status = int(status);
            return Finish(Failure::None);
        }
        // If the lookup fails at second 100, requests to this host end as NotSent without an
        // attempt until second 130.
        if(result == CURLE_COULDNT_RESOLVE_HOST)
            connections->offlineUntil[host] = Scheduler::Current().RealNow() + offlineFor;
        // These errors come before the request is sent, so repeating it cannot carry it out twice.
        // After other errors the server may have received it.
        const bool unreached = result == CURLE_COULDNT_RESOLVE_HOST || result == CURLE_COULDNT_CONNECT ||
                               result == CURLE_SSL_CONNECT_ERROR || result == CURLE_PEER_FAILED_VERIFICATION;
        Finish(tooLarge ? Failure::Refused : unreached ? Failure::NotSent : Failure::NoAnswer);
    }

    HttpReply reply;
    bool done = false;
    const std::shared_ptr<Connections> connections;

private:
    template <class V> void Set(CURLoption option, V value) { curl_easy_setopt(handle, option, value); }

    static std::size_t Receive(char *bytes, std::size_t, std::size_t size, void *self)
    {
        Transfer &transfer = *static_cast<Transfer *>(self);
        // With a limit of 100 bytes and 90 received, a piece of 20 is too much. Returning 0 for it
        // makes libcurl stop the transfer with an error, which Finish reports as Refused.
        transfer.tooLarge = transfer.reply.body.size() + size > transfer.limit;
        if(transfer.tooLarge)
            return 0;
        transfer.reply.body.append(bytes, size);
        return size;
    }

    std::string address, host, body;
    std::size_t limit;
    CURL *handle;
    curl_slist *headers = nullptr;
    bool started = false, tooLarge = false;
};

int HttpClient::Connections::Step()
{
    int running = 0, left = 0;
    curl_multi_perform(multi, &running);
    // Collects every transfer that has ended, no matter which routine made this step.
    while(const CURLMsg *message = curl_multi_info_read(multi, &left))
        if(message->msg == CURLMSG_DONE)
        {
            Transfer *transfer = nullptr;
            curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
            transfer->Finish(message->data.result);
        }
    return running;
}

HttpClient::HttpClient() : connections(std::make_shared<Connections>()) {}
HttpClient::~HttpClient() = default;

Task<HttpReply> HttpClient::Post(std::string url, std::string body)
{
    // The body has to be set before Run starts the transfer.
    auto transfer = std::make_unique<Transfer>(connections, std::move(url), usualLimit);
    transfer->Post(std::move(body));
    return Run(std::move(transfer), defaultTimeout);
}

Task<HttpReply> HttpClient::Get(std::string url, std::size_t limit, double seconds)
{
    return Run(std::make_unique<Transfer>(connections, std::move(url), limit), seconds);
}

void HttpClient::WaitForReplies()
{
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    // The poll waits up to 10 ms for network activity, so the loop does not use a whole processor
    // core. The waiting routines still get their replies in a later frame.
    while(connections->Step() > 0 && std::chrono::steady_clock::now() < end)
        curl_multi_poll(connections->multi, nullptr, 0, 10, nullptr);
}

// A reply is never passed on before the next frame.
Task<HttpReply> HttpClient::Run(std::unique_ptr<Transfer> transfer, double seconds)
{
    const double end = Scheduler::Current().RealNow() + seconds;
    transfer->Start();
    co_await NextFrame();
    while(!transfer->done)
    {
        transfer->connections->Step();
        // Looked at before the clock, so a reply that arrives in the last frame still counts.
        if(transfer->done)
            break;
        // Running out of time counts as NoAnswer, as the server may already have the request.
        if(Scheduler::Current().RealNow() >= end)
            transfer->Finish(Failure::NoAnswer);
        else
            co_await NextFrame();
    }
    co_return std::move(transfer->reply);
}
