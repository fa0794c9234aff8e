/*
 * Shows rewards in two ways: as a page with a card for each kind, and as samples that fill the
 * popups which grant them. The page copies its card once for every entry of one fixed list, and
 * its buttons open the sequential grant popup with the first few entries of that list after
 * ranking. The uncollected sample draws on the same ranking, while the others bring small rewards
 * of their own. The samples call OnPopupEnable themselves where their popup needs it, after its
 * data is set; the buttons leave the showing to the popup controller.
 */
using static Duzu.TokkaraPassReward;

namespace Gallery;

/// <summary>Every kind of reward, as its card shows it.</summary>
internal sealed class RewardsPage : Component
{
    [Bound] private Grid Cards = null!;
    [Bound] private GenericRewardIconCard Card = null!;

    /// <summary>
    /// Builds new reward objects each time it is read, so a change to one of them doesn't reach the
    /// next reader. Without the boosters there are thirty entries, so even the button for thirty
    /// gets its full count. An entry added here shows up on the page and can also move what the
    /// popups receive.
    /// </summary>
    internal static IEnumerable<TokkaraPassReward> All =>
    [
        new(RewardType.coins, 2500), new(RewardType.cash, 40), new(RewardType.xp, 120),
        .. from tier in new[] { "BRONZE", "SILVER", "GOLD", "DIAMOND", "EMERALD", "RUBY" } select new TokkaraPassReward(RewardType.chest, tier, 1),
        new(RewardType.dice, "22", 1), new(RewardType.pawn, "12", 1), new(RewardType.frame, "14", 1), new(RewardType.board, "5", 1),
        new(RewardType.trail, "7", 1), new(RewardType.emojiPack, "5", 1), new(RewardType.emoji, "14", 1),
        new() { type = RewardType.dice, rentedAsset = new() { assetId = "8", rentDur = 86_400_000 } },
        .. from rarity in new[] { "COMMON", "RARE", "EPIC", "LEGENDARY" } select new TokkaraPassReward(RewardType.fragments, rarity, 12),
        new(RewardType.fragments, "RARE", 4) { assetId = "dice_13" },
        .. from kind in BoosterKind.All select new TokkaraPassReward(kind.Reward, "", 2),
        new() { type = RewardType.voice_pack, duration = 24 }, new(RewardType.albumCardPack, "SILVER", 1),
        .. from perk in new[]
        {
            RewardType.name_in_gold, RewardType.name_in_diamond, RewardType.CHEST_QUEUE, RewardType.FIFTH_CHEST_SLOT,
            RewardType.GOLDPASS_DISCOUNT, RewardType.FREE_POWERUP,
        } select new TokkaraPassReward { type = perk },
    ];

    protected override void OnStarted()
    {
        // Card serves as the pattern: it is copied into the grid for each reward, and the copy is
        // filled, not the pattern.
        foreach (var reward in All) Views.Copy(Card, Cards.Object).SetReward(reward);
        // The page brings the popups' scene, and waits for no other.
        SceneController.Instance.UnloadCurrentScene();
    }

    private void OnOne() => Show(1);
    private void OnThree() => Show(3);
    private void OnNine() => Show(9);
    private void OnThirty() => Show(30);

    /// <summary>
    /// The popup is created first and shown last, so that its layer already has the rewards when
    /// the controller brings it up.
    /// </summary>
    private static void Show(int count)
    {
        var popup = PopupController.Instance.CreateAndGetPopup(POPUPS.SEQUENTIAL_GRANT_POPUP)!;
        popup.GetComponent<SequentialGrantLayer>()!.Init("CONGRATULATIONS_TOKEN", Some(count));
        PopupController.Instance.ShowPopup(popup);
    }

    /// <summary>Some of the rewards, the best kinds first.</summary>
    internal static IEnumerable<TokkaraPassReward> Some(int count) => All.OrderBy(reward => reward.type switch
    {
        RewardType.dice or RewardType.pawn or RewardType.frame => 0,
        RewardType.fragments or RewardType.coins => 1,
        RewardType.chest => 3,
        _ => 2,
    }).Take(count);
}

internal sealed class GrantSample : ISample
{
    public string View => "Popups/Common/SequentialGrantPopup";

    public void Fill(SceneObject view)
    {
        var layer = view.GetComponent<SequentialGrantLayer>()!;
        // The view is filled in place, without the popup controller, so Init and OnPopupEnable are
        // called here one after the other.
        layer.Init("CONGRATULATIONS_TOKEN", [new(RewardType.dice, "22", 1)]);
        layer.OnPopupEnable();
    }
}

internal sealed class UncollectedSample : ISample
{
    public string View => "Popups/Lobby/tokkarapass/TokkaraPassUncollectedRewardPopup";

    public void Fill(SceneObject view)
    {
        var popup = view.GetComponent<TokkaraPassUncollectedRewardPopup>()!;
        // The collect callback returns a finished task, so collecting here asks no server and has
        // nothing to wait for.
        popup.SetUpPopUp([.. RewardsPage.Some(11)], _ => Task.CompletedTask, new()
        {
            titleToken = "SEASON_LEFT_FOR_YOU", descriptionToken = "UNCLAIMED_COLLECT_TOKEN", showTPIcon = true,
        });
        popup.OnPopupEnable();
    }
}

internal abstract class GrantedSample(string view, string title, string message) : ISample
{
    public string View => "Popups/" + view;

    /// <summary>
    /// The parameter is named popup because view is already the constructor's path, which the body
    /// still reads to choose the assets.
    /// </summary>
    public void Fill(SceneObject popup)
    {
        var granted = popup.GetComponent<GrantedRewardsPopup>()!;
        // The generic reward popup gets no assets, only coins, cash and the chest. The other two
        // also get dice 7 and 22 and frame 14. The comparison is with the path as passed in,
        // without "Popups/", so a renamed view has to be changed here too.
        granted.InitChildren(new()
        {
            coins = 3000, cash = 20, chests = [new() { type = "GOLD", rewards = new() { rewards = new() } }],
            assets = view == "Common/GenericRewardPopup" ? [] : new()
            {
                ["dice"] = new() { assetType = "dice", assetId = [7, 22] }, ["frame"] = new() { assetType = "frame", assetId = [14] },
            },
        }, new(title, message, new() { ["TIME"] = "8h" }));
        granted.OnPopupEnable();
    }
}

internal sealed class BoughtSample() : GrantedSample("Common/DuzuRewardsPopup", "CONGRATULATIONS_TOKEN", "SUBSCRIPTION_RUNS_NOTE");
internal sealed class HubChestSample() : GrantedSample("Common/GenericRewardPopup", "EVENTHUB_CHEST", "EVENTHUB_CHEST_NEXT");
internal sealed class EarlierGameGrantSample() : GrantedSample("Lobby/SnapPort/GrantItemsPopup", "EARLIER_GAME_TITLE", "EARLIER_GAME_DONE");

internal sealed class UserRewardSample : ISample
{
    public string View => "Popups/Lobby/UserRewardPopUp";

    public void Fill(SceneObject view)
    {
        var popup = view.GetComponent<UserRewardsPopUp>()!;
        // Both texts and amounts are fixed; the callback ignores its two arguments and is done at
        // once.
        popup.SetUp(new() { Coin = 5000, Cash = 25, DiceId = "12", FrameId = "7" }, new("CONGRATULATIONS_TOKEN", "COLLECT_ITEMS", "CLOSE_BOX_TOKEN"),
            (_, _) => Task.CompletedTask);
        popup.OnPopupEnable();
    }
}

internal sealed class SingleRewardSample : ISample
{
    public string View => "Popups/Lobby/SingleRewardPopup";
    public void Fill(SceneObject view) => view.GetComponent<SingleRewardPopup>()!.Init(new(RewardType.fragments, "EPIC", 6), new()
    {
        headertxt = "FRAGMENTS_TITLE", rewardDesc = "FRAGMENTS_TEXT",
    });
}
