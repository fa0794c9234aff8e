/*
 * Plugs rewards into the feature system: its rows supply previews and the reader of grants, Show
 * leaves the display to ActionRewardGrantV2, and user answers and receipts both hand their
 * "purchaseNotifyData" to one controller.
 */
using System.Collections;

namespace Duzu;

public sealed class RewardsFeature : Feature
{
    /// <summary>
    /// The reader turns a single grant straight into rewards; several, and also an empty list, go
    /// through the merger.
    /// </summary>
    public override IEnumerable<object> Rows =>
    [
        .. RewardPreviewHandler.Own,
        new GrantReader(grants => grants is [var one] ? DuzuRewards.FromJson(one) : DuzuRewardsMerger.Merge([.. grants.Select(DuzuRewards.FromJson)])),
        new Whereabouts(() => Match.Here),
        // Hearts are only bought elsewhere.
        new CountedReward("hearts", "Art/heart-red", "") { Order = 5, Rarity = "COMMON", Sign = "" },
    ];

    public override IEnumerator? Show(DuzuRewards rewards) => ActionRewardGrantV2.Show(rewards);

    public override void OnSettled(UserGetResponse answer) =>
        UserPurchaseGrantController.Instance.CheckForPurchaseItems(answer.user.Node["purchaseNotifyData"]);
    public override void OnReceipt(ReceiptGetResponse receipt) =>
        UserPurchaseGrantController.Instance.CheckForPurchaseItems(receipt.Node["purchaseNotifyData"]);
}
