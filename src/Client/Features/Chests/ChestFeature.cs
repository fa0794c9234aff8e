namespace Duzu;

public sealed class ChestFeature : Feature
{
    private static ChestController Chests => ChestController.Instance;

    public override IEnumerable<object> Rows =>
    [
        new ServerDocument("ChestConfiguration", "chestConfigVersion", "tw:t:ChestConfigVersion")
            { Document = "chest_config", Version = "chest_config_version", IsInReceipts = true, Take = types => Chests.Change(books => books.Take(Records.Read<ChestConfiguration>(types))) },
        new AtTable<TurnAckPacket>(turn => Chests.OnWon(turn.Win)), new AtTable<GameEndPacket>(end => Chests.OnWon(end.WinMeta)),
    ];

    public override void OnLogin(UserGetResponse answer)
    {
        if (!answer.OfflineUser) Chests.Take(answer.user.Part<ChestsLogin>(), isLogin: true);
    }

    public override void OnExtendedLogin(UserGetExtendedResponse answer)
    {
        var packs = answer.Part<ChestRewardIntegrationResponse>();
        Chests.Change(books =>
        {
            books.Take(packs);
            books.HasPlaceMore = answer.Node["tokkaraPassData"]["FCS"].Bool;
        });
    }

    public override void OnReceipt(ReceiptGetResponse receipt)
    {
        if (receipt.inbox_virals is { } requests) UserController.GetCurrentUser()?.UpdateInboxVirals(requests);
        Chests.Take(receipt.Part<ChestsLogin>());
    }

    public override void OnPurchase(PurchaseResult result) => Chests.Take(result.Part<ChestsLogin>());
}
