#pragma once

// Holds a flag up while it exists: "this work is under way", however the work ends.
class RaisedFlag {
public:
    explicit RaisedFlag(bool& flag) : flag(flag) { flag = true; }
    ~RaisedFlag() { flag = false; }
    RaisedFlag(const RaisedFlag&) = delete;

private:
    bool& flag;
};
