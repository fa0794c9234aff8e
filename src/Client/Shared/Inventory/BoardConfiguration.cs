/*
 * Describes the boards, the packs they're sold in, their orders and their texts. The arrays hold
 * the data as it's loaded, and Initialize turns them into dictionaries by id and hands the texts
 * to ItemTexts. It has to run after the arrays are filled and before anybody looks things up,
 * since the dictionaries are empty until then.
 */
namespace Duzu;

public sealed class BoardInfo
{
    public string Id = "", BoardName = "";
    /// <summary>
    /// Shared by three bundles: the board itself, its inventory picture and its icon are all
    /// requested with this value, though each has its own version.
    /// </summary>
    public uint Crc;
    public string AssetBundleName = "";
    public uint Version;
    public string InventoryImgName = "";
    public uint InventoryImgVersion;
    /// <summary>The bundle with the board's icon.</summary>
    public string BoardIcon = "";
    public uint BoardIconVersion;
    /// <summary>The colour of the bar below a table that shows this board.</summary>
    public string BarColor = "#2A0F23B0";
}

/// <summary>
/// Packs are looked up by PackId, which is separate from AssetId.
/// </summary>
public sealed class BoardPackInfo
{
    public string PackId = "", AssetId = "";
    public PurchaseInfo PurchaseInfo = new();
}

/// <summary>The boards there are, and the packs they're sold in.</summary>
public sealed class BoardConfiguration
{
    public BoardInfo[] Boards = [];
    public BoardPackInfo[] BoardPacks = [];
    public OrderInfo[] Orders = [];
    public LocalizationInfo[] EnglishLocalization = [], SpanishLocalization = [], GermanLocalization = [], ItalyLocalization = [], ArabicLocalization = [],
        PortugeeseLocalization = [], PortugeeseEULocalization = [], FrenchLocalization = [], HindiLocalisation = [], BanglaLocalisation = [],
        UrduLocalisation = [], MalayLocalisation = [], BahasaLocalisation = [];
    public LocalizationObj[] OtherLanguages = [];
    public string[] StorePackItems = [];

    /// <summary>
    /// These three are derived from the arrays above and kept out of serialization. A change to an
    /// array shows up here only after another Initialize.
    /// </summary>
    [NonSerialized] public Dictionary<string, BoardInfo> BoardList = [];
    [NonSerialized] public Dictionary<string, BoardPackInfo> BoardPackList = [];
    [NonSerialized] public Dictionary<string, string[]> OrderList = [];

    public void Initialize()
    {
        BoardPackList = BoardPacks.Index(pack => pack.PackId);
        OrderList = Orders.Index();
        BoardList = Boards.Index(board => board.Id);
        (Languages, LocalizationInfo[])[] texts =
        [
            (Languages.ENGLISH, EnglishLocalization), (Languages.SPANNISH, SpanishLocalization), (Languages.GERMAN, GermanLocalization),
            (Languages.FRENCH, FrenchLocalization), (Languages.ITALIAN, ItalyLocalization), (Languages.ARABIC, ArabicLocalization),
            (Languages.BRAZIL_PORTUGESE, PortugeeseLocalization), (Languages.PORTUGESE, PortugeeseEULocalization), (Languages.BANGLA, BanglaLocalisation),
            (Languages.BAHASA, BahasaLocalisation), (Languages.HINDI, HindiLocalisation), (Languages.URDU, UrduLocalisation),
            (Languages.MALAY, MalayLocalisation),
        ];
        // A language with a field of its own needs its pair in the table above, or its texts never
        // reach ItemTexts.
        foreach (var (language, infos) in texts) ItemTexts.Add(language, infos);
        // These entries name their language themselves, so further languages can come with the
        // data alone.
        foreach (var more in OtherLanguages) ItemTexts.Add(more.language, more.localization);
    }

    /// <summary>The board with this id; an empty record when it's unknown.</summary>
    public BoardInfo GetBoardInfo(string boardId) => BoardList.GetValueOrDefault(boardId) ?? new();
}
