/*
 * Walks the lists in the configurations and asks AssetBundleManager, through Fetch, for the
 * bundles of dice, frames, emojis, gifts, boards and collectibles, each with a priority.
 * CheckAndDownloadInventoryAssets is the routine that runs the larger steps one after another,
 * while methods such as CheckAndDownloadDice and CheckAndDownloadBoardAssets also serve callers
 * that want one particular thing. The lists must be loaded before these methods run, and without a
 * User there is little or nothing to fetch, so they return early or find no match.
 */
using System.Collections;
using System.Diagnostics;

namespace Duzu;

// What is fetched for each kind of item, and how urgently.
public sealed partial class AssetController
{
    /// <summary>
    /// Ids that ItemsForQuest names for this kind go ahead as OWNED, all others as SUPPORT. The
    /// result says nothing about whether the player has the thing.
    /// </summary>
    private DownloadPriority PriorityOf(string kind, string id) => ItemsForQuest(kind).Contains(id) ? DownloadPriority.OWNED : DownloadPriority.SUPPORT;

    /// <summary>
    /// Only CheckAndDownloadDice hands on its caller's onlyDownload; the other calls leave it
    /// false.
    /// </summary>
    private static void Fetch(string name, string type, uint version, uint crc, DownloadPriority priority, bool onlyDownload = false) =>
        AssetBundleManager.getAssetBundle(name, type, version, crc, priority, onlyDownload);

    /// <summary>The bundle of a die; null while it isn't loaded, in which case it's fetched with all that belongs to the die.</summary>
    public Bundle? CheckAndDownloadDice(string assetBundleName, bool onlyDownload)
    {
        // This comes before the look into memory, so without a user the answer is null even for a
        // loaded bundle.
        if (User == null) return null;
        if (GetAssetBundle(assetBundleName) is { } loaded) return loaded;
        // Version and crc come from the list, so a name that no die there has can't be requested.
        // Names of upgrade bundles aren't searched.
        if (Array.Find(Configurations.DiceConfiguration.Dices, d => d.assetBundleName == assetBundleName) is not { } dice) return null;
        var priority = PriorityOf(DiceKind, dice.id);
        Fetch(dice.assetBundleName, AssetBundleType.DICE, dice.version, dice.crc, priority, onlyDownload);
        // An upgrade has a name and version of its own but is requested with the crc of its die.
        // All upgrades are fetched, whatever level the player has.
        foreach (var upgrade in dice.upgradeDiceAssetInfo)
            Fetch(upgrade.assetBundleName, AssetBundleType.DICE, upgrade.version, dice.crc, priority, onlyDownload);
        if (Configurations.DiceConfiguration.GetInfo(dice.objId) is { } body)
            Fetch(body.assetBundleName, AssetBundleType.DICEOBJ, body.Version, body.crc, priority, onlyDownload);
        // Looks again, in case the request has put the bundle in memory already. Otherwise this is
        // null and the caller has to ask once more later.
        return GetAssetBundle(assetBundleName);
    }

    /// <summary>Fetches the art of a die by its id; nothing when the present list doesn't have it.</summary>
    public void CheckAndDownloadDiceId(string id)
    {
        // An id that is missing from the list is counted together with the version of the dice
        // list, which shows how old that list was.
        if (Configurations.DiceConfiguration.GetDiceInfo(id) is { } dice) CheckAndDownloadDice(dice.assetBundleName, false);
        else TW.StatsController.CountV2("debug", 1, "config", "diceInfo", "unavailable", id, DuzuCache.CurrentDiceConfigurationVersion.Value);
    }

    /// <summary>Fetches the bodies of all dice, and the player's own die, which are needed in the first game.</summary>
    public void DownloadDiceAssetOnDemand()
    {
        var dices = Configurations.DiceConfiguration;
        foreach (var body in dices.DiceObjList.Values) Fetch(body.assetBundleName, AssetBundleType.DICEOBJ, body.Version, body.crc, DownloadPriority.SYNC);
        // Takes the first die in list order that passes IsDiceOwned, so of several only one is
        // fetched. Without a user the test fails for each die, and just the bodies are requested.
        if (Array.Find(dices.Dices, dice => User?.IsDiceOwned(dice.id) ?? false) is { } used)
            DownloadDiceAssetOnDemand(used.assetBundleName, used.version, used.crc, used.objId);
    }

    /// <summary>
    /// Needs nothing from the list of dice itself, as the caller brings the name, version and crc.
    /// Only the body is looked up, and an unknown objId leaves it out.
    /// </summary>
    public void DownloadDiceAssetOnDemand(string bundleName, uint version, uint crc, string objId)
    {
        Fetch(bundleName, AssetBundleType.DICE, version, crc, DownloadPriority.SYNC);
        if (Configurations.DiceConfiguration.GetInfo(objId) is { } body)
            Fetch(body.assetBundleName, AssetBundleType.DICEOBJ, body.Version, body.crc, DownloadPriority.SYNC);
    }

    public void CheckAndDownloadInventoryDices()
    {
        if (User == null) return;
        // Only inventory pictures are requested here; the bundles of the dice come through
        // CheckAndDownloadDice.
        foreach (var dice in Configurations.DiceConfiguration.Dices) DownloadDiceInventoryImage(dice.id, PriorityOf(DiceKind, dice.id));
    }

    public void DownloadDiceInventoryImage(string diceId, DownloadPriority priority)
    {
        // The picture has its own version but shares the crc of the die. An unknown id is passed
        // over silently.
        if (Configurations.DiceConfiguration.GetDiceInfo(diceId) is { } dice)
            Fetch(dice.inventoryImageName, AssetBundleType.DICEINVENTORYIMG, dice.inventoryImageVersion, dice.crc, priority);
    }

    /// <summary>Fetches all frames but the one in use, which <see cref="DownloadFrameAssetOnDemand()"/> brings.</summary>
    public void CheckAndDownloadFrameAssets()
    {
        if (User is not { } user) return;
        foreach (var frame in Configurations.FrameConfiguration.Frames.Where(frame => !user.IsFrameOwned(frame.Id)))
        {
            var priority = PriorityOf("frame", frame.Id);
            Fetch(frame.AssetBundleName, AssetBundleType.FRAME, frame.Version, frame.Crc, priority);
            // As with dice, upgrades have their own versions and share the crc of the frame.
            foreach (var upgrade in frame.upgradeFrameAssetInfo) Fetch(upgrade.assetBundleName, AssetBundleType.FRAME, upgrade.version, frame.Crc, priority);
        }
    }

    public void DownloadFrameAssetOnDemand()
    {
        // The first frame that passes IsFrameOwned is fetched; without a user none passes, and
        // nothing happens.
        if (Array.Find(Configurations.FrameConfiguration.Frames, frame => User?.IsFrameOwned(frame.Id) ?? false) is { } used)
            Fetch(used.AssetBundleName, AssetBundleType.FRAME, used.Version, used.Crc, DownloadPriority.SUPPORT);
    }

    public void CheckAndDownloadEmojiAssets()
    {
        if (User == null) return;
        foreach (var emoji in Configurations.EmojiConfiguration.Emojis)
            Fetch(emoji.AssetBundleName, AssetBundleType.EMOJI, emoji.Version, emoji.Crc, PriorityOf("emoji", emoji.Id));
    }

    public void CheckAndDownloadEmojiPackAssets()
    {
        if (User == null) return;
        // Also those that only bundles sell.
        foreach (var pack in Configurations.EmojiPackConfiguration.EmojiPackList.Values)
            Fetch(pack.assetBundleName, AssetBundleType.EMOJIPACK, pack.Version, pack.Crc, PriorityOf("emojiPack", pack.Id));
    }

    public void CheckAndDownloadGiftAssets()
    {
        if (User == null) return;
        // Gifts skip PriorityOf: they all go as PREVIEW, whether or not a quest names them.
        foreach (var gift in Configurations.GiftConfiguration.Gifts)
            Fetch(gift.GiftAssetName, AssetBundleType.GIFT, gift.GiftAssetVerion, gift.GiftAssetCrc, DownloadPriority.PREVIEW);
    }

    /// <summary>Fetches art that the store's catalogue brings along.</summary>
    public void CheckAndDownloadStoreAssets()
    {
        if (User != null) Log.Watch(FetchStoreAssets());
    }

    /// <summary>
    /// The catalogue has to be loaded first, so this runs as a task that
    /// CheckAndDownloadStoreAssets doesn't wait for; Log.Watch takes charge of it.
    /// </summary>
    private static async Task FetchStoreAssets()
    {
        var catalogue = await Configurations.LoadConfigurationAsync("NewStoreConfiguration", DuzuCache.NewStoreConfigVersion);
        // Only the bundle's name is read from a pack, hence the fixed version and crc.
        foreach (var pack in catalogue["packs"]) Fetch(pack["assetBundle"].Text, AssetBundleType.GENERIC, 1, 0, DownloadPriority.PREVIEW);
    }

    /// <summary>Fetches pictures of pawns and trails; the things themselves come when somebody shows them.</summary>
    public void CheckAndDownloadCollectibles()
    {
        FetchPictures(ConfigurationController.Pawn?.Config, "pawn", AssetBundleType.PAWNINVENTORYIMG);
        FetchPictures(ConfigurationController.TileTrail?.Config, "trail", AssetBundleType.TRAILINVENTORYIMG);
    }

    /// <summary>
    /// The configuration may still be null, which counts as an empty list. A thing whose picture
    /// has version 0, the default of DlcAsset, has nothing to fetch and is skipped. DlcAsset holds
    /// no crc, so 0 is passed.
    /// </summary>
    private void FetchPictures(CollectibleConfiguration? things, string kind, string type)
    {
        foreach (var thing in things?.assetInfoList ?? [])
            if (thing.invImgDlc.version > 0) Fetch(thing.invImgDlc.bundleName, type, thing.invImgDlc.version, 0, PriorityOf(kind, thing.id));
    }

    /// <summary>Fetches pictures of all boards; the boards themselves only of those the player can play on.</summary>
    /// <param name="boardID">The id of another board that is wanted; empty for none.</param>
    public void CheckAndDownloadBoardAssets(string boardID)
    {
        if (User is not { } user || SessionController.Instance.ShowNotParseOfflineUserDoc()) return;
        foreach (var board in Configurations.BoardConfiguration.Boards)
        {
            // A board is wanted when it's equipped, named by the caller, owned, or rented with
            // time left. The rent runs out, so the answer can differ from one call to the next.
            var wanted = user.IsBoardEquipped(board.Id) || board.Id == boardID || InventoryController.Instance.IsInventoryIdOwned("board", board.Id)
                || RentItemController.Instance.SecondsLeft("board", board.Id) > 0;
            // A wanted board gets its bundle, picture and icon as SYNC. Any other gets just
            // picture and icon, as OWNED if a quest names it and otherwise as SUPPORT.
            var priority = wanted ? DownloadPriority.SYNC : PriorityOf("board", board.Id);
            if (wanted) Fetch(board.AssetBundleName, AssetBundleType.BOARD, board.Version, board.Crc, priority);
            Fetch(board.InventoryImgName, AssetBundleType.BOARDIMG, board.InventoryImgVersion, board.Crc, priority);
            Fetch(board.BoardIcon, AssetBundleType.BOARDICON, board.BoardIconVersion, board.Crc, priority);
        }
    }

    /// <summary>Fetches the art after login; spread over a second, so that the lobby doesn't stutter.</summary>
    public IEnumerator CheckAndDownloadInventoryAssets()
    {
        // The player's own emojis, die and frame come before the wider lists. With nine steps and
        // a wait of .1 seconds before each, the last one starts after about .9 seconds.
        Action[] steps =
        [
            CheckAndDownloadEmojiAssets, DownloadDiceAssetOnDemand, DownloadFrameAssetOnDemand, LoadDownloadedDiceInMemory,
            CheckAndDownloadInventoryDices, CheckAndDownloadFrameAssets, CheckAndDownloadEmojiPackAssets, CheckAndDownloadCollectibles,
            () => CheckAndDownloadBoardAssets(""),
        ];
        foreach (var step in steps)
        {
            yield return Wait.Seconds(.1f);
            // Each step is guarded separately rather than the whole loop, so that trouble in one
            // list is kept apart from the steps after it.
            Log.Guard(step);
        }
    }

    /// <summary>
    /// Starts a routine of its own and returns at once, so the dice go on loading while the later
    /// steps of CheckAndDownloadInventoryAssets run.
    /// </summary>
    public void LoadDownloadedDiceInMemory() => StartRoutine(BringDiceInMemory());

    private static IEnumerator BringDiceInMemory()
    {
        if (User == null) yield break;
        var watch = Stopwatch.StartNew();
        foreach (var dice in Configurations.DiceConfiguration.Dices)
        {
            // Dice that aren't on disk are passed over there, so this loop loads what earlier
            // sessions fetched and doesn't ask for new dice.
            Log.Guard(() => AssetBundleManager.bringDiceAssetBundleInMemory(dice.assetBundleName, dice.version));
            // Dice are handled in a row until 4 ms are used up, then the routine pauses. At 1 ms
            // for each die that makes about four per turn. The watch restarts after the pause, so
            // the time spent waiting doesn't count.
            if (watch.ElapsedMilliseconds < 4) continue;
            yield return null;
            watch.Restart();
        }
    }
}
