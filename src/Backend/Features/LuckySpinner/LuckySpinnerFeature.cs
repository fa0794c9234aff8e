/*
 * Connects the wheels in LuckySpinners to requests, logins, games and orders. A turn takes two
 * requests: the first draws a field and stores its prize, the second takes that prize off the
 * wheel and grants it. Finished games and bought packs can add turns.
 */
namespace Duzu.Backend.LuckySpinner;

/// <summary>A wheel with prizes: a turn each day, more for games, clips and money.</summary>
public sealed class LuckySpinnerFeature(LuckySpinners spinners, Grants grants, Features features) : Feature
{
    public override void Map(Routes routes)
    {
        routes.Change("/user/onLuckySpinner", call =>
        {
            // Spin raises turned each time, so a request repeated with the old number, say 4 when
            // it is now 5, no longer matches.
            call.MustHaveSeen(call.Read<UseSpinner>().turned, spinners.TurnsOf(call.Pid).turned, "SPINNER_NOT_NOW");
            var field = spinners.Spin(call.Pid, TypeOf(call));
            features.Tell(feature => feature.OnDeed(call.Pid, QuestDeed.Spin));
            return new LuckySpinnerResponse { spinWinIndex = field, luckySpinnerUserData = spinners.TurnsOf(call.Pid) };
        });
        routes.Change("/user/onCollectLuckySpinnerReward", call =>
        {
            // Collect throws when no prize waits on that wheel; for none, nothing is given and the
            // answer just tells the turns.
            if (TypeOf(call) is not SpinnerType.none and var type) grants.Give(call, "lucky spinner", spinners.Collect(call.Pid, type));
            return new CollectedSpin { luckySpinnerUserData = spinners.TurnsOf(call.Pid) };
        });
    }

    private static SpinnerType TypeOf(ApiCall call) =>
        Enum.TryParse<SpinnerType>(call.Read<UseSpinner>().spinnerType, out var type)
            ? type
            : throw new ApiException(ReturnCode.BadParams, "There is no such wheel");

    public override void OnLogin(ApiCall call, JSONNode user) =>
        user.AddPart(new LuckySpinnerLogin
        {
            luckySpinner = spinners.WheelsFor(call.Pid, call["luckySpinConfigVersion"]), isLuckySpinnerAvailable = true,
            luckySpinnerUserData = spinners.TurnsOf(call.Pid),
        });

    public override void OnReceipt(ApiCall call, JSONNode receipt) =>
        (receipt["isLuckySpinnerAvailable"], receipt["luckySpinnerUserData"]) = (true, Records.ToNode(spinners.TurnsOf(call.Pid)));

    public override void OnGameFinished(GameResult result) => spinners.CountGame(result.Pid);

    /// <summary>
    /// Only the golden wheel's pack matches; GoldTurnReward then adds its one turn.
    /// </summary>
    public override IReadOnlyList<Reward>? Sell(Order order) => spinners.FindPack(order) is { } turn ? [turn] : null;
}
