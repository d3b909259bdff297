// Graphs as texts that can be sent: graphs within others stand as numbers in a list of texts of their own, each once.
#pragma once

#include "engine/scripting/graph.h"

class SerializationError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class SerializationDataGraph {
public:
    List<Json> objectReferences;  // none in what is sent
    std::string json;
    List<std::string> refs;  // graphs in the order in which they were met

    // They throw SerializationError.
    static SerializationDataGraph Serialize(const Object& value);
    static SerializationDataGraph Deserialize(std::string_view text);  // that Text has made
    std::string Text() const;
    void DeserializeInto(Object& instance) const;

    // For the time of one act of writing or reading.
    class GraphAssetSerializer : public GraphConverter {
    public:
        explicit GraphAssetSerializer(List<std::string> texts = {}) : texts(std::move(texts)) {}
        Json Write(const Ref<ScriptGraph>& graph) override;
        Ref<ScriptGraph> Read(const Json& from) override;
        void Written(Json& unit) override;  // leaves out what only tools need
        List<std::string> texts;

    private:
        List<Ref<ScriptGraph>> graphs;  // those that have been written
        int depth = 0, made = 0;
    };
};
