#include "engine/network/http.h"

#include <curl/curl.h>
#include <openssl/crypto.h>

#include "engine/network/detail/beside.h"
#include "engine/network/web_address.h"

namespace {

bool EqualNames(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

// One request on its way. Only the client's thread touches it, but for the mark.
struct Exchange {
    HttpRequest request;
    HttpResponse response;
    Completion<HttpResponse> completion;
    std::atomic<bool> aborted = false;
    bool staysHere = false;  // its server is this machine
    bool tooLong = false;
    char problem[CURL_ERROR_SIZE] = "";
    curl_slist* headers = nullptr;
    CURL* handle = nullptr;

    ~Exchange() {
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
    }

    static size_t TakeHeader(char* bytes, size_t, size_t count, void* to) {
        auto& headers = static_cast<Exchange*>(to)->response.headers;
        std::string_view line(bytes, count);
        if (line.starts_with("HTTP/")) headers.clear();  // those of a redirect were not the last
        size_t colon = line.find(':');
        if (colon == line.npos) return count;
        std::string_view value = line.substr(colon + 1);
        value.remove_prefix(std::min(value.find_first_not_of(" \t"), value.size()));
        value = value.substr(0, value.find_last_not_of(" \t\r\n") + 1);
        headers.push_back({std::string(line.substr(0, colon)), std::string(value)});
        return count;
    }
    static size_t TakeBody(char* bytes, size_t, size_t count, void* to) {
        auto& exchange = *static_cast<Exchange*>(to);
        std::string& body = exchange.response.body;
        exchange.tooLong = count > exchange.request.longestBody - body.size();
        if (exchange.tooLong) return 0;
        body.append(bytes, count);
        return count;
    }

    void Prepare() {
        handle = curl_easy_init();
        auto set = [this](CURLoption option, auto value) { curl_easy_setopt(handle, option, value); };
        set(CURLOPT_URL, request.address.c_str());
        if (staysHere) set(CURLOPT_PROXY, "");  // one of the environment would carry it, unencrypted, over the network
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        set(CURLOPT_FOLLOWLOCATION, request.redirects > 0 ? 1L : 0L);
        set(CURLOPT_MAXREDIRS, static_cast<long>(request.redirects));
        set(CURLOPT_TIMEOUT_MS, std::max(1L, static_cast<long>(request.timeLimit * 1000)));
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L);
        set(CURLOPT_ERRORBUFFER, problem);
        set(CURLOPT_HEADERFUNCTION, TakeHeader);
        set(CURLOPT_HEADERDATA, this);
        set(CURLOPT_WRITEFUNCTION, TakeBody);
        set(CURLOPT_WRITEDATA, this);
        set(CURLOPT_PRIVATE, this);
        if (!request.body.empty() || request.method == "POST" || request.method == "PUT") {
            set(CURLOPT_POSTFIELDS, request.body.data());
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
            headers = curl_slist_append(headers, "Expect:");
            if (std::none_of(request.headers.begin(), request.headers.end(),
                             [](const auto& header) { return EqualNames(header.name, "Content-Type"); }))
                headers = curl_slist_append(headers, "Content-Type:");
        }
        if (request.method == "HEAD") set(CURLOPT_NOBODY, 1L);
        else set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
        for (const HttpHeader& header : request.headers)
            headers = curl_slist_append(headers, (header.name + (header.value.empty() ? ";" : ": " + header.value)).c_str());
        set(CURLOPT_HTTPHEADER, headers);
    }
};
using Exchanges = std::vector<std::shared_ptr<Exchange>>;

void Finish(std::shared_ptr<Exchange> exchange, std::optional<NetworkError> error) {
    detail::HandOver([exchange = std::move(exchange), error = std::move(error)] {
        if (error) exchange->completion.Fail(*error);
        else exchange->completion.Complete(std::move(exchange->response));
    });
}

// All requests are served by one thread, so that they share their connections. It never ends by itself.
class Client {
public:
    static Client& Get() {
        static Client& client = *new Client;
        return client;
    }
    void Start(std::shared_ptr<Exchange> exchange) {
        {
            std::lock_guard guard(lock);
            coming.push_back(std::move(exchange));
        }
        Wake();
    }
    void Wake() { curl_multi_wakeup(multi); }

private:
    Client() {
        OPENSSL_init_crypto(OPENSSL_INIT_NO_ATEXIT, nullptr);  // the thread may still be in there when the program ends
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
        detail::StartBeside([this] { Run(); });
    }

    void Run() {
        while (true) {
            TakeComing();
            int running = 0;
            curl_multi_perform(multi, &running);
            EndFinished();
            EndAborted();
            curl_multi_poll(multi, nullptr, 0, 60'000, nullptr);
        }
    }
    void TakeComing() {
        Exchanges taken;
        {
            std::lock_guard guard(lock);
            taken.swap(coming);
        }
        for (auto& exchange : taken) {
            exchange->Prepare();
            curl_multi_add_handle(multi, exchange->handle);
            underWay.push_back(std::move(exchange));
        }
    }
    void EndFinished() {
        int left = 0;
        while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            CURLcode code = message->data.result;
            auto found = std::find_if(underWay.begin(), underWay.end(),
                                      [&](const auto& each) { return each->handle == message->easy_handle; });
            Exchange& exchange = **found;
            std::optional<NetworkError> error;
            if (exchange.tooLong)
                error.emplace("the response is longer than " + std::to_string(exchange.request.longestBody) + " bytes");
            else if (code != CURLE_OK)
                error.emplace(exchange.problem[0] ? exchange.problem : curl_easy_strerror(code),
                              code == CURLE_OPERATION_TIMEDOUT);
            long status = 0;
            curl_easy_getinfo(exchange.handle, CURLINFO_RESPONSE_CODE, &status);
            exchange.response.status = static_cast<int>(status);
            End(found, std::move(error));
        }
    }
    void EndAborted() {
        for (auto each = underWay.begin(); each != underWay.end();)
            each = (*each)->aborted ? End(each, NetworkError("the request was aborted")) : each + 1;
    }
    Exchanges::iterator End(Exchanges::iterator which, std::optional<NetworkError> error) {
        curl_multi_remove_handle(multi, (*which)->handle);
        Finish(std::move(*which), std::move(error));
        return underWay.erase(which);
    }

    CURLM* multi;
    std::mutex lock;
    Exchanges coming;
    Exchanges underWay;  // of the thread
};

std::optional<NetworkError> Refuse(const HttpRequest& request, const std::optional<WebAddress>& server) {
    if (!server || (server->scheme != "http" && server->scheme != "https"))
        return NetworkError(request.address + " is no address of a web server");
    auto breaks = [](const std::string& text) { return text.find_first_of(std::string_view("\r\n\0", 3)) != text.npos; };
    for (const HttpHeader& header : request.headers)
        if (breaks(header.name) || breaks(header.value) || header.name.empty() || header.name.find(':') != header.name.npos)
            return NetworkError("'" + header.name + "' is no header of one line");
    if (request.method.empty() ||
        !std::all_of(request.method.begin(), request.method.end(), [](char letter) { return letter >= 'A' && letter <= 'Z'; }))
        return NetworkError("'" + request.method + "' is no method");
    if (!Network::IsThere() && !server->IsLoopback())
        return NetworkError(server->host + " cannot be reached: there is no network");
    return std::nullopt;
}

}  // namespace

std::string HttpResponse::Header(std::string_view name) const {
    for (const HttpHeader& header : headers)
        if (EqualNames(header.name, name)) return header.value;
    return {};
}

HttpCall SendHttp(HttpRequest request) {
    auto exchange = std::make_shared<Exchange>();
    exchange->request = std::move(request);
    Task<HttpResponse> response = exchange->completion.GetTask();
    const auto server = WebAddress::Parse(exchange->request.address);
    if (auto problem = Refuse(exchange->request, server)) {
        Finish(exchange, std::move(problem));
        return {response, [] {}};
    }
    exchange->staysHere = server->IsLoopback();
    Client::Get().Start(exchange);
    return {response, [exchange = std::weak_ptr(exchange)] {
                if (auto still = exchange.lock()) {
                    still->aborted = true;
                    Client::Get().Wake();
                }
            }};
}
