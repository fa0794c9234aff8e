/*
 * Pins down how JSONNode reads, changes and writes JSON, and how Records maps it to plain classes,
 * lists and dictionaries. Most tests go both ways, parsing a text or building a node and comparing
 * what is written with what went in. Fix makes a node refuse changes until it is copied. Inner and
 * Record carry field values that differ from those in the JSON, so a field that was left alone can
 * be told from one that was read.
 */
namespace Engine.Tests;

public class JSONNodeTests
{
    [Fact]
    public void Absent_keys_read_as_nothing_and_order_is_kept()
    {
        // The big number is 2 to the power of 53 plus 1, which a double can't hold. Read by way of
        // one, it would end in 2.
        var node = JSONNode.Parse("""{"z":1,"a":[true,"x",2.5,null],"big":9007199254740993,"s":"12"}""");
        Assert.Equal(["z", "a", "big", "s"], node.Keys);
        Assert.Equal(0, node["none"]["deeper"][3].Int);
        Assert.Equal("", node["none"].Text);
        // A null counts as absent when asked for, yet it keeps its place and is written again
        // below.
        Assert.False(node["a"][3].Exists);
        Assert.Equal(9007199254740993, node["big"].Long);
        Assert.Equal(12, node["s"].Int);
        Assert.Equal("""{"z":1,"a":[true,"x",2.5,null],"big":9007199254740993,"s":"12"}""", node.ToString());
    }

    [Fact]
    public void Long_objects_find_their_keys_after_changes()
    {
        var node = JSONNode.Object();
        for (var i = 0; i < 40; i++) node["k" + i] = i;
        Assert.Equal(39, node["k39"].Int);
        // Taking out a key in the middle moves those behind it, so k39 must still be found at its
        // new place and k5 must read as 0.
        Assert.True(node.Remove("k5"));
        node["k40"] = 40;
        Assert.Equal([6, 39, 40, 0], new[] { node["k6"].Int, node["k39"].Int, node["k40"].Int, node["k5"].Int });
    }

    [Fact]
    public void Text_survives_in_ascii()
    {
        JSONNode node = "Zoë `\"\\\n😀";
        var ascii = node.Write(true);
        Assert.All(ascii, c => Assert.InRange(c, ' ', '~'));
        Assert.Equal("Zoë `\"\\\n😀", JSONNode.Parse(ascii).Text);
    }

    [Fact]
    public void Half_a_character_is_no_JSON_and_is_never_written()
    {
        Assert.False(JSONNode.ParseOrNone("""{"name":"\ud83d"}""").Exists);
        // Each face takes two chars, so three of them end in half a face. It is written as the
        // replacement character U+FFFD.
        JSONNode cut = "😀😀"[..3];
        Assert.Equal("😀\ufffd", JSONNode.Parse(cut.ToString()).Text);
    }

    [Theory]
    [InlineData("""{"a":[1,true,null,2.5],"say \"\\n\"":"C:\\ \" \n\t\u0001 हिन्दी 😀","empty":{}}""")]
    [InlineData("\"alone\"")]
    public void Within_a_text_it_is_written_as_if_that_text_were_written(string json)
    {
        var node = JSONNode.Parse(json);
        string Quoted()
        {
            var text = new System.Buffers.ArrayBufferWriter<byte>();
            node.WriteQuoted(text);
            // WriteQuoted gives only what stands between the quotes, so they are added here. The
            // expected value is the node's JSON made into a text node and written once more.
            return $"\"{System.Text.Encoding.UTF8.GetString(text.WrittenSpan)}\"";
        }
        Assert.Equal(((JSONNode)node.ToString()).ToString(), Quoted());
        node.Fix();
        // Asked for twice, as a fixed node must give the same the first time and when it is
        // repeated.
        Assert.Equal([Quoted(), Quoted()], Enumerable.Repeat(((JSONNode)node.ToString()).ToString(), 2));
    }

    [Fact]
    public void What_is_fixed_is_changed_only_in_a_copy()
    {
        var node = JSONNode.Parse("""{"a":{"list":[1]}}""").Fix();
        Assert.Throws<InvalidOperationException>(() => node["b"] = 1);
        // The nodes inside are fixed along with the outer one. The copy is free at all depths, and
        // changing it leaves the first as it was.
        Assert.Throws<InvalidOperationException>(() => node["a"].Remove("list"));
        Assert.Throws<InvalidOperationException>(() => node["a"]["list"].Add(2));
        var copy = node.Copy();
        copy["a"]["list"].Add(2);
        Assert.Equal(("""{"a":{"list":[1]}}""", """{"a":{"list":[1,2]}}"""), (node.ToString(), copy.ToString()));
    }

    private class Inner { public int Number = 7; }
    private class Record
    {
        public string Name = "old";
        public int Kept = 5;
        public List<Inner> Items = [];
        public Dictionary<string, long> Map = [];
        public Inner One = new();
    }

    [Fact]
    public void Records_keep_fields_without_a_key()
    {
        // Only an exact key fills a field: "kept" in small letters leaves Kept at 5. A null leaves
        // One with its own Inner, and the empty item keeps 7.
        var record = Records.Read<Record>("""{"Name":"new","Items":[{"Number":1},{}],"Map":{"a":2},"One":null,"kept":9}""");
        Assert.Equal(("new", 5, 7), (record.Name, record.Kept, record.One.Number));
        Assert.Equal([1, 7], record.Items.Select(i => i.Number));
        Assert.Equal(2, record.Map["a"]);
        Assert.Equal(record.Map, Records.Read<Record>(Records.Write(record)).Map);
    }

    [Fact]
    public void Lists_and_maps_are_kept_like_records()
    {
        Assert.Equal(["a", "b"], Records.Read<List<string>>(Records.Write(new List<string> { "a", "b" })));
        Assert.Equal(new() { ["sale"] = 2 }, Records.Read<Dictionary<string, int>>(Records.Write(new Dictionary<string, int> { ["sale"] = 2 })));
    }
}
