using Engine;

namespace Duzu;

/// <summary>The album of the season, and what the player has of it. Times are milliseconds from now: clients' clocks may be wrong.</summary>
public sealed class AlbumInfo
{
    public string id = "";
    /// <summary>What has its pictures and texts.</summary>
    public string bundle = "";
    public uint version, crc;
    public long startsIn, endsIn;
    public int levelToUnlock;
    public AlbumPage[] pages = [];
    /// <summary>For all pages together.</summary>
    public JSONNode reward = JSONNode.None;
    public bool hasCollected;
    /// <summary>What is in which pack.</summary>
    public Dictionary<string, GachaPack> packs = [];
    /// <summary>The stars of all stickers that the player has twice. For enough of them there is another pack.</summary>
    public int spareStars, starsForPack;
    public string packForStars = "";

    public int OwnedCards => pages.Sum(page => page.OwnedCards);
    public int TotalCards => pages.Sum(page => page.rarity.Length);
    public bool IsCompleted => pages.Length > 0 && pages.All(page => page.IsCompleted);
}

/// <summary>Stickers that belong together. They are called by the page and their number: "kitchen-1".</summary>
public sealed class AlbumPage
{
    public string id = "";
    /// <summary>Of each sticker: one to five stars, and how many of it the player has.</summary>
    public int[] rarity = [], count = [];
    public JSONNode reward = JSONNode.None;
    public bool hasCollected;

    public int OwnedCards => count.Count(owned => owned > 0);
    public bool IsCompleted => rarity.Length > 0 && OwnedCards == rarity.Length;
    public IEnumerable<string> CardIds => rarity.Select((_, i) => CardId(i));

    public string CardId(int index) => $"{id}-{index + 1}";
}

/// <summary>A kind of pack, as players may know it.</summary>
public sealed class GachaPack
{
    public int slotCount;
    /// <summary>One sticker has at least so many stars.</summary>
    public int guaranteeRarity;
    /// <summary>So many aren't in the album yet, as long as any is missing.</summary>
    public int newCount;
    /// <summary>Of a hundred stickers so many have one star, two, and so on.</summary>
    public double[] odds = [];
}

/// <summary>An opened pack.</summary>
public sealed class OpenedCardPack
{
    public string packId = "";
    public Dictionary<string, int> stickers = [];
    /// <summary>With them in it.</summary>
    public AlbumInfo album = new();
}

/// <summary>A friend has filled a page.</summary>
[RouterMessage("AL", "PAGE")]
public sealed class AlbumNews
{
    public string pid = "", album_id = "", page_id = "";
    /// <summary>It was the last one.</summary>
    public bool isWhole;
}

public sealed class AlbumAnswer
{
    public AlbumInfo album = new();
}

/// <summary>Collects what a page brings or, without one, the whole album.</summary>
public sealed class CollectAlbum
{
    /// <summary>The album that the player sees.</summary>
    public string album_id = "";
    public string page_id = "";
}
