/*
 * Builds a page with one section per kind of collectible, each holding cards ordered by rarity.
 * OnStarted turns every configuration into the same triple of picture, description and purchase
 * info, so Show can treat all kinds alike. Show copies the section template, then one card per
 * triple, and CollectionItem.Show fills the card and lays sample art on its table. The
 * configurations must be loaded before the page starts, since they are read only once.
 */
using System.Numerics;
using Duzu.Art;

namespace Gallery;

/// <summary>Everything that players can own, as its card shows it and as it is seen at the table.</summary>
internal sealed class CollectionPage : Component
{
    /// <summary>
    /// The position here is the sort key. A rarity that isn't listed, or is spelt in another case,
    /// gets -1 and comes before COMMON.
    /// </summary>
    private static readonly string[] rarities_ = ["COMMON", "RARE", "EPIC", "LEGENDARY"];

    [Bound] private SceneObject kinds_ = null!, kind_ = null!;
    [Bound] private CollectionItem item_ = null!;

    protected override void OnStarted()
    {
        var all = ConfigurationController.Instance;
        Show("Dice", "dice", all.DiceConfiguration.DicePacks.Select(p =>
            (all.DiceConfiguration.GetDiceInfo(p.assetId)!.inventoryImageName, p.description, p.purchaseInfo)));
        Show("Pawns", "pawn", Collectibles(ConfigurationController.Pawn.Config!));
        Show("Frames", "frame",
            all.FrameConfiguration.FramePacks.Select(p => (all.FrameConfiguration.GetFrameInfo(p.assetId)!.AssetBundleName, p.description, p.purchaseInfo)));
        // The var pattern matches whatever it gets, so it only names the board for use within one
        // expression. A board called "Moon Garden" gets the token MOONGARDEN_BOARD_INFO.
        Show("Boards", "board", all.BoardConfiguration.BoardPacks.Select(p => all.BoardConfiguration.GetBoardInfo(p.AssetId) is var board
            ? (board.BoardIcon, board.BoardName.Replace(" ", "").ToUpperInvariant() + "_BOARD_INFO", p.PurchaseInfo) : default));
        Show("Trails", "trail", Collectibles(ConfigurationController.TileTrail.Config!));
        Show("Emojis", "emojiPack", all.EmojiPackConfiguration.EmojiPackInfo.Select(p => (p.assetBundleName, p.description, p.purchaseInfo)));
    }

    private static IEnumerable<(string, string, PurchaseInfo)> Collectibles(CollectibleConfiguration things) =>
        things.packs.Select(pack => (things.AssetInfo[pack.assetId].invImgDlc.bundleName, things.AssetInfo[pack.assetId].flavourTextToken, pack.purchaseInfo));

    private void Show(string title, string kind, IEnumerable<(string Picture, string Description, PurchaseInfo Price)> things)
    {
        var section = kind_.Copy(kinds_);
        section.SetActive(true);
        // The sort is stable, so equal rarities keep the configuration's order. The list is made
        // once, for both the count and the cards.
        var list = things.OrderBy(thing => Array.IndexOf(rarities_, thing.Price.rarity)).ToList();
        section.FindDeep("Title")!.GetComponent<Label>()!.Text = $"{title} {list.Count}";
        foreach (var (picture, description, price) in list) Views.Copy(item_, section.FindDeep("Items")!).Show(kind, picture, description, price);
    }
}

internal sealed class CollectionItem : Component
{
    [Bound] private InventoryCardItem window_ = null!;
    [Bound] private Label name_ = null!, reason_ = null!, price_ = null!;
    [Bound] private SceneObject atTheTable_ = null!;
    private Cube? die_;

    public void Show(string kind, string picture, string description, PurchaseInfo price)
    {
        window_.SetImage(kind, picture, price.rarity);
        // The name's token is the description's without its ending: MOONGARDEN_BOARD_INFO gives
        // MOONGARDEN_BOARD.
        name_.UpdateTokenAndRefresh(description.Replace("_INFO", ""));
        reason_.UpdateTokenAndRefresh(description);
        // The format groups digits by the current culture and prints no digits at all for an
        // amount of zero.
        price_.Text = price.purchaseWithNew == PurchaseType.NONE ? "everybody's" : $"{price.purchaseWithNew} {price.amount:#,#}".ToLowerInvariant();
        // Cuts up to the first hyphen only, so "dice-old-oak-icon" becomes "old-oak". Without a
        // hyphen IndexOf gives -1, and the cut starts at 0 and keeps everything.
        var look = picture[(picture.IndexOf('-') + 1)..].Replace("-icon", "");
        switch (kind)
        {
            case "dice":
                // The order matters: neighbours in pairs (5 and 2, 4 and 3, 1 and 6) add up to
                // seven.
                die_ = Add($"""<cube w="84" h="84" faces="{string.Join('|', new[] { 5, 2, 4, 3, 1, 6 }.Select(side => Pictures.Find("dice", look, $"{side}")))}"/>""")
                    .GetComponent<Cube>();
                break;
            case "pawn":
                foreach (var colour in new[] { "red", "green", "yellow", "blue" })
                    Add(Pictures.Find("pawn", look is "defaultpawn" ? "classic" : look, colour), 74, 104);
                break;
            case "frame": Add($"""<portrait w="76" h="76" avatar="avatar-owl" frame="{picture}"><set part="Border" margin="-18"/></portrait>"""); break;
            case "board":
                foreach (var cell in new[] { "cell-plain", "cell-safe", "cell-plain" }) Add(Pictures.Find("board", look, cell), 80, 80);
                break;
            case "trail":
                for (var i = 0; i < 3; i++) Add(Pictures.Find("trail", look, "mark"), 70, 70);
                break;
            default:
                // Emojis come from the pack and not from the picture's name. The pack is found
                // again by its description, so of two packs with the same one the first would be
                // shown twice.
                foreach (var emoji in ConfigurationController.Instance.EmojiPackConfiguration.EmojiPackInfo.First(pack => pack.description == description).emojis)
                    Add(Pictures.Find("emoji", emoji), 42, 52);
                break;
        }
    }

    protected override void OnFrame()
    {
        // Only dice set die_. Scaling by the frame's time keeps the speed the same at any frame
        // rate.
        if (die_ != null) die_.Rotation += new Vector3(30, 50, 0) * Clock.Delta;
    }

    private void Add(string? art, int width, int height) => Add($"""<picture art="{art}" w="{width}" h="{height}"/>""");

    private SceneObject Add(string xml)
    {
        var thing = Views.Read(xml);
        thing.SetParent(atTheTable_, false);
        return thing;
    }
}
