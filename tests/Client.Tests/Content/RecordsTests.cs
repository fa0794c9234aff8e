/*
 * Checks the shipped configuration records against each other and against the pictures and texts
 * of the client. The first test takes one record at a time and follows its ids from items to packs
 * to orders, then walks all nodes for names of pictures and tokens. The second reads every record
 * and looks at the addresses in it. Both load through Read and walk with Everywhere.
 */
using Duzu.Art;

namespace Duzu.Tests;

public class RecordsTests
{
    /// <summary>What is there, what it is sold as, and in which order it is shown.</summary>
    [Theory]
    [InlineData("52/DiceConfiguration", "Dices", "DicePacks")]
    [InlineData("44/FrameConfiguration", "Frames", "FramePacks")]
    [InlineData("1/BoardConfiguration", "Boards", "BoardPacks")]
    [InlineData("1/pawnskinconfiguration", "assetInfoList", "packs")]
    [InlineData("1/tiletrailconfiguration", "assetInfoList", "assetInfoList")]
    [InlineData("5/EmojiConfiguration", "Emojis", "Emojis")]
    [InlineData("5/EmojiPackConfiguration", "EmojiPackInfo", "EmojiPackInfo")]
    public void Everything_to_collect_has_a_picture_a_pack_and_a_text(string path, string items, string packs)
    {
        var record = Read("Configurations/" + path);
        var ids = record[items].Select(item => Get(item, "id", "Id").Text).ToHashSet();
        var packIds = record[packs].Select(pack => Get(pack, "id", "Id", "PackId").Text).ToHashSet();
        // Ids were gathered into sets, so a smaller count means that one is there twice.
        Assert.Equal((record[items].Count, record[packs].Count), (ids.Count, packIds.Count));
        // The first argument is the larger set: each pack must sell an item that exists. Where
        // items and packs are the same list there is nothing to compare.
        if (packs != items) Assert.Subset(ids, record[packs].Select(pack => Get(pack, "assetId", "AssetId").Text).ToHashSet());
        foreach (var order in Get(record, "orders", "Orders")) Assert.Subset(packIds, order["Orders"].Texts().ToHashSet());

        // A record may bring texts of its own in nodes with a "Token"; those count beside the
        // token table.
        var texts = TokenTable.Read().Tokens.Concat(Everywhere(record).Where(node => node.Has("Token")).Select(node => node["Token"].Text)).ToHashSet();
        foreach (var node in Everywhere(record))
        {
            foreach (var picture in new[] { "assetBundleName", "AssetBundleName", "inventoryImageName", "BoardIcon", "bundleName", "SpriteName" }.Where(node.Has))
                Assert.True(node[picture].Text == "defaultpawn" || Pictures.Named(node[picture].Text) != null, $"no picture for {node}");
            // Asks for the text itself and for the one without "_INFO": X_INFO needs X too, which
            // serves as its title.
            foreach (var token in new[] { "description", "Description", "flavourTextToken" }.Where(node.Has))
                Assert.True(texts.Contains(node[token].Text) && texts.Contains(node[token].Text.Replace("_INFO", "")), $"no text for {node}");
        }
    }

    [Fact]
    public void All_records_can_be_read_and_name_only_the_local_server()
    {
        // The list covers Configurations only, so the one record outside it is added by hand.
        foreach (var path in Resources.List("Configurations", ".json").Append("twsdk/twsdkconfig/config"))
        {
            var record = Read(path);
            Assert.True(record.Count > 0, $"{path} is empty");
            foreach (var address in Everywhere(record).Select(node => node.Text).Where(text => text.Contains("://")))
                Assert.Equal("http://127.0.0.1:5190", address);
        }
    }

    private static JSONNode Read(string path) => JSONNode.Parse(Resources.ReadText(path, ".json"));

    /// <summary>
    /// Records differ in how they spell a key; the first spelling present wins, and First throws if
    /// there is none.
    /// </summary>
    private static JSONNode Get(JSONNode node, params string[] names) => node[names.First(node.Has)];

    /// <summary>
    /// Gives the node itself, then everything below it, depth first. Objects are walked by the
    /// values of their entries.
    /// </summary>
    private static IEnumerable<JSONNode> Everywhere(JSONNode node) =>
        new[] { node }.Concat((node.IsObject ? node.Entries.Select(entry => entry.Value) : node).SelectMany(Everywhere));
}
