using System.Collections;

namespace Duzu;

/// <summary>Shows what has come while the player was away or played, once they are in the lobby and nothing else is open.</summary>
public sealed class UserPurchaseGrantController : AbstractController<UserPurchaseGrantController>
{
    /// <summary>The most seconds for which the purse holds money back until the player can see it come.</summary>
    private const int Patience = 20;

    /// <summary>The grants that are known: the server tells of each until it has heard that it was seen.</summary>
    private readonly HashSet<string> known_ = [];
    /// <summary>Granted money that the purse holds back until the player can see it come.</summary>
    private readonly Dictionary<DuzuRewards, Purse.Arrival> unseen_ = [];
    private int waited_;

    public void CheckForPurchaseItems(JSONNode grants)
    {
        foreach (var grant in grants.Select(Records.Read<PurchaseMeta>).Where(grant => known_.Add(grant.TransactionId)))
            CheckForPurchaseItemAfterLoad(grant);
    }

    private static DuzuRewards Read(PurchaseMeta grant)
    {
        if (grant.Rewards.IsObject) return DuzuRewards.FromJson(grant.Rewards);
        // What was bought outside the game is shown at once, in a popup of its own.
        var (things, given) = (grant.Assets, new DuzuRewards
        {
            title = "CONGRATULATIONS_TOKEN", coins = (int)grant.Assets.Chips, cash = (int)grant.Assets.Gems,
            counted = new() { ["hearts"] = (int)grant.Assets.Hearts }, assets = [], ShownBy = granted => ShowBought(granted, grant.Assets),
        });
        foreach (var (kind, id) in new Dictionary<string, string>
        {
            ["dice"] = things.Dice, ["frame"] = things.Frame, ["board"] = things.Board, ["pawn"] = things.Pawn,
            ["emojiPack"] = things.EmojiPack,
        })
            if (int.TryParse(id.Split('_')[^1], out var number)) given.assets[kind] = new() { assetType = kind, assetId = [number] };
        return given;
    }

    private static IEnumerator ShowBought(DuzuRewards granted, Assets bought)
    {
        var reward = new UserReward
        {
            Coin = granted.coins, Cash = granted.cash, Hearts = granted.Count("hearts"), DiceId = bought.Dice, FrameId = bought.Frame,
            PawnId = bought.Pawn, EmojiPackId = bought.EmojiPack, BoardId = bought.Board,
        };
        var popup = UserRewardsPopUp.Show(reward, new(granted.title, "COLLECT_ITEMS", "CLOSE_BOX_TOKEN"), async (button, cards) =>
        {
            button.Interactable = false;
            await cards.Fly(granted.Arrival);
            PopupController.Instance.HidePopup(POPUPS.USER_REWARD_POPUP);
        });
        if (popup == null) yield break;
        yield return Wait.Until(() => !PopupController.Instance.IsPopupActive(popup));
        granted.IsSeen = true;
    }

    private void CheckForPurchaseItemAfterLoad(PurchaseMeta grant)
    {
        var rewards = Read(grant);
        rewards.OnSeen = () => Log.Watch(Server.Insist<EmptyResponse>("/user/acknowledgeAssetPurchase", new { transactionId = grant.TransactionId }));
        var hasMoney = rewards.Money != default;
        if (hasMoney && CanShow) unseen_[rewards] = UserController.Instance.Purse.HoldBack(rewards.Money);
        // Expected grants come before others: what was paid for, and what comes while the player is in the lobby, as that answers something they have
        // done.
        var isExpected = !grant.Rewards.IsObject || SceneController.Instance.IsInLobby() && PopupController.Instance.AutoPopupsInitialized;
        // Who leaves before it's their turn sees it the next time.
        LobbyTurn.ShowOnce(hasMoney ? LobbyWeight.Money : isExpected ? LobbyWeight.Urgent : LobbyWeight.Prize, () =>
        {
            unseen_.Remove(rewards, out var arrival);
            DuzuRewardController.Instance.TriggerRewardFlow(rewards, arrival);
        });
    }

    /// <summary>
    /// Whether a grant could be shown now or soon. Otherwise the purse shows its money at once. Another grant that is being shown isn't in the way.
    /// </summary>
    private static bool CanShow => !SceneController.Instance.IsInGame() && !LobbyAutoShowScheduler.IsGameAskedFor && !LobbyGuide.Runs
        && (PopupController.Instance.Foremost == null || DuzuRewardController.Instance.IsShowing);

    protected override void Initialize() => Schedule(Release, 1, 1);

    private void Release()
    {
        // Whoever looks at one present has all the time they want.
        waited_ = unseen_.Count == 0 || DuzuRewardController.Instance.IsShowing ? 0 : waited_ + 1;
        if (unseen_.Count == 0 || CanShow && waited_ < Patience) return;
        foreach (var arrival in unseen_.Values) arrival.Dispose();
        unseen_.Clear();
    }
}
