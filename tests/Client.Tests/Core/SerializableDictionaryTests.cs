/*
 * Checks that a dictionary inside a record is written as a list of keys and a list of values, and
 * is rebuilt from them even when the lists disagree.
 */
using Vantor;

namespace Duzu.Tests;

public sealed class SerializableDictionaryTests
{
    private sealed class Holder
    {
        public StringIntDictionary scores = new();
    }

    [Fact]
    public void A_record_keeps_its_dictionary_as_two_lists()
    {
        var holder = new Holder();
        // The inner dictionary does not exist until the first entry is set.
        Assert.Null(holder.scores.GetDictionary());
        (holder.scores["b"], holder.scores["a"]) = (2, 1);
        var text = Records.Write(holder);
        Assert.Equal("""{"scores":{"_keys":["b","a"],"_values":[2,1]}}""", text);
        Assert.Equal(holder.scores, Records.Read<Holder>(text).scores);

        var colors = new StringColorDictionary { ["sea"] = new(0, 51, 255, 128) };
        Assert.Equal(colors, Records.Read<StringColorDictionary>(Records.Write(colors)));
    }

    /// <summary>
    /// A repeated key keeps its place and takes the last value, so a becomes 3. A key without a
    /// value gets 0. If the list of values is missing altogether, the old content stays.
    /// </summary>
    [Theory]
    [InlineData("""{"_keys": ["a", "b", "a"], "_values": [1, 2, 3]}""", "a=3 b=2")]
    [InlineData("""{"_keys": ["a", "b"], "_values": [1]}""", "a=1 b=0")]
    [InlineData("""{"_keys": ["a"]}""", "old=7")]
    public void Lists_that_do_not_match_lose_nothing_else(string json, string expected)
    {
        var scores = new StringIntDictionary { ["old"] = 7 };
        Records.Fill(scores, JSONNode.Parse(json));
        Assert.Equal(expected, string.Join(" ", scores.Select(s => $"{s.Key}={s.Value}")));
    }
}
