/*
 * Turns bytes into Huffman codes and back. Compress counts the byte values, builds a Tree, and
 * writes that tree and then a code for each byte; Expand rebuilds the nodes and walks down from
 * the root once for each byte. Both directions must agree on the bit order, on the marks in the
 * tree and on 0 for left and 1 for right. The bit count in front keeps the padding of the last
 * byte from being read as codes.
 */
#include "base/io/Compressor.h"

#include "base/io/BitStreams.h"
#include "base/io/StreamUtil.h"
#include "base/port/Config.h"
#include "base/port/InputStream.h"
#include "base/port/JSystem.h"
#include "base/port/Log.h"
#include "base/port/OutputStream.h"

#include <array>

// The stored form is a count of bits in 32 bits, then the bits: the code tree, and the code of every byte.

namespace tarvex::Compressor {
namespace {

// Links are indexes into the vector of nodes, -1 for none, and a negative left marks a leaf.
// ReadTree leaves parent and weight alone, since only the encoder uses them.
struct Node {
    int left = -1, right = -1, parent = -1;
    int weight = 0;
    std::uint8_t value = 0;
};

void WriteByte(BitArrayOutputStream& bits, int value) {
    for (int i = 0; i < 8; ++i)
        bits.Write(value >> i);
}

/// Throws at the end of the bits that count.
class BitReader {
  public:
    // Refusing a count beyond the bytes keeps the -1 of bits_ out of Read: 3 bytes allow 0 to 24
    // bits.
    BitReader(ByteView bytes, std::int64_t count) : bits_(Bytes(bytes.begin(), bytes.end())), left_(count) {
        if (count < 0 || count > static_cast<std::int64_t>(bytes.size()) * 8) Fail();
    }
    bool IsAtEnd() const { return left_ == 0; }
    int Read() {
        if (IsAtEnd()) Fail();
        --left_;
        return bits_.Read();
    }
    std::uint8_t ReadByte() {
        int value = 0;
        for (int i = 0; i < 8; ++i)
            value |= Read() << i;
        return static_cast<std::uint8_t>(value);
    }
    [[noreturn]] static void Fail() { throw port::IndexOutOfRangeException(u"damaged compressed data"); }

  private:
    BitArrayInputStream bits_;
    std::int64_t left_;
};

class Tree {
  public:
    explicit Tree(ByteView data) {
        std::array<int, 256> counts{};
        for (const std::uint8_t byte : data)
            ++counts[byte];
        std::vector<int> list;
        for (int value = 0; value < 256; ++value) {
            const int weight = counts[static_cast<std::size_t>(value)];
            if (weight == 0) continue;
            leaves_[static_cast<std::size_t>(value)] = Size();
            list.push_back(Size());
            nodes_.push_back({.weight = weight, .value = static_cast<std::uint8_t>(value)});
        }
        // A single distinct value has no partner, so its leaf becomes both children of a root.
        // Without that its code would have no bits; now it is 0.
        if (list.size() == 1) Join(list[0], list[0]);
        while (list.size() > 1) {
            // The last node joined is the root, where Write starts. For "AAB", B with weight 1 is
            // taken first and goes right, A with weight 2 goes left, so their codes are 1 and 0.
            const int right = TakeLightest(list), left = TakeLightest(list);
            list.push_back(Size());
            Join(left, right);
        }
    }

    void Write(BitArrayOutputStream& bits) const { Write(bits, Size() - 1); }
    void WriteCode(BitArrayOutputStream& bits, std::uint8_t byte) const {
        // The path is gathered from leaf to root and written backwards, because the reader starts
        // at the root. With 256 leaves a code has at most 255 bits, so the array is long enough.
        // Ask only for bytes that were in the data: the others have no leaf.
        std::array<std::uint8_t, 256> path;
        std::size_t length = 0;
        for (int node = leaves_[byte], parent; (parent = At(node).parent) >= 0; node = parent)
            path[length++] = At(parent).left == node ? 0 : 1;
        while (length > 0)
            bits.Write(path[--length]);
    }

  private:
    int Size() const { return static_cast<int>(nodes_.size()); }
    const Node& At(int index) const { return nodes_[static_cast<std::size_t>(index)]; }
    void Join(int left, int right) {
        const int parent = Size();
        for (const int child : {left, right})
            nodes_[static_cast<std::size_t>(child)].parent = parent;
        nodes_.push_back({.left = left, .right = right, .weight = At(left).weight + At(right).weight});
    }
    /// Of equal weights the last one goes first: the bytes of the result depend on it.
    int TakeLightest(std::vector<int>& list) const {
        auto lightest = list.begin();
        for (auto node = list.begin(); node != list.end(); ++node) {
            if (At(*node).weight <= At(*lightest).weight) lightest = node;
        }
        const int taken = *lightest;
        list.erase(lightest);
        return taken;
    }
    void Write(BitArrayOutputStream& bits, int index) const {
        const Node& node = At(index);
        if (node.left < 0) {
            bits.Write(1);
            WriteByte(bits, node.value);
            return;
        }
        // ReadTree takes the first 0 as the mark of an inner node and the second as the sign that
        // a right child follows. The tree of "AAB" is 0, 1, A, 0, 1, B: 20 bits.
        for (const int child : {node.left, node.right}) {
            bits.Write(0);
            Write(bits, child);
        }
    }

    std::vector<Node> nodes_;
    std::array<int, 256> leaves_{};
};

/// Limits keep damaged data from growing without end: 256 leaves make no deeper tree.
int ReadTree(BitReader& bits, std::vector<Node>& nodes, int depth = 0) {
    // A tree of 256 leaves has 255 inner nodes, 511 nodes together.
    if (depth > 256 || nodes.size() >= 511) BitReader::Fail();
    const int index = static_cast<int>(nodes.size());
    nodes.emplace_back();
    if (bits.Read() == 1) {
        const std::uint8_t value = bits.ReadByte();
        nodes.back().value = value;
        return index;
    }
    const int left = ReadTree(bits, nodes, depth + 1);
    const int right = bits.Read() == 0 ? ReadTree(bits, nodes, depth + 1) : -1;
    // The recursion may have moved the vector's storage, so the node is reached by its index
    // again, not by a reference from before.
    nodes[static_cast<std::size_t>(index)].left = left;
    nodes[static_cast<std::size_t>(index)].right = right;
    return index;
}

/// Tells developers how long a step took.
class Watch {
  public:
    void Tell(const Text& step) {
        if (!Config::PRINT || !Config::LOG_COMPRESS) return;
        const std::int64_t now = port::JSystem::CurrentTimeMillis();
        // Moving start_ to now times each step from the end of the one before.
        Log::Info(Concat(step, u"=", now - std::exchange(start_, now)));
    }

  private:
    std::int64_t start_ = port::JSystem::CurrentTimeMillis();
};

}  // namespace

Bytes Compress(ByteView data) {
    if (data.empty()) return {};
    Watch watch;
    const Tree tree(data);
    watch.Tell(u"符号化時間");
    BitArrayOutputStream bits;
    tree.Write(bits);
    for (const std::uint8_t byte : data)
        tree.WriteCode(bits, byte);
    watch.Tell(u"圧縮時間");

    OutputStream result;
    // Count before ToByteArray pads the last byte. "AAB" has 20 bits of tree and 3 of codes, so 23
    // is stored and the result takes 4 + 3 bytes.
    StreamUtil::WriteInt(result, bits.BitCount());
    result.Write(bits.ToByteArray());
    return std::move(result).ToByteArray();
}

Bytes Expand(ByteView data) {
    if (data.empty()) return {};
    if (data.size() < 4) throw port::ArgumentException(Concat(u"too few bytes: ", data.size()));
    Watch watch;
    InputStream stream(data);
    const int count = StreamUtil::ReadInt(stream);
    BitReader bits(stream.TakeRest(), count);

    std::vector<Node> nodes;
    ReadTree(bits, nodes);
    if (nodes[0].left < 0) BitReader::Fail();  // codes of no bits would never end
    Bytes result;
    while (!bits.IsAtEnd()) {
        const Node* node = &nodes[0];
        while (node->left >= 0) {
            const int next = bits.Read() == 1 ? node->right : node->left;
            if (next < 0) BitReader::Fail();
            node = &nodes[static_cast<std::size_t>(next)];
        }
        result.push_back(node->value);
    }
    watch.Tell(u"解凍時間");
    return result;
}

}  // namespace tarvex::Compressor
