namespace Duzu.Backend.CoOp;

/// <summary>An event for some days: friends turn a wheel together, and what they build grows.</summary>
public sealed class CoOpFeature(CoOps teams) : Feature
{
    private const string Path = $"/user/mg/{SpinWheelRoutes.Game}/{{game}}/";

    public override void Map(Routes routes)
    {
        routes.Read(Path + SpinWheelRoutes.ClientData, call => new MiniGameAnswer<SpinWheelClientData> { data = teams.WheelFor(call.Route("game")) });
        routes.Change(Path + SpinWheelRoutes.PlayerTap,
            call => new MiniGameAnswer<SpinWheelTapData> { data = teams.Turn(call.Pid, call.Route("game"), call.Read<SpinWheelPlayerTap>()) });
    }

    public override void OnGameFinished(GameResult result) => teams.Earn(result);

    public override TableFeature? JoinTable(TableKind kind) => new CoOpTable(teams);
}

/// <summary>Tells players at the end of a game how much of the team event's currency it has brought.</summary>
internal sealed class CoOpTable(CoOps teams) : TableFeature
{
    private readonly Dictionary<string, int> before_ = [];

    public override void Start(string pid) => before_[pid] = teams.BalanceOf(pid).Currency;

    public override void Settle(GameResult result)
    {
        var pid = result.Pid;
        var (id, now) = teams.BalanceOf(pid);
        if (!before_.Remove(pid, out var before) || now <= before) return;
        Tell(pid, new TaskProgressNotificationPacket
        {
            pid = pid,
            Progress = new() { coOpCurrencyProgress = new() { [teams.Name] = new() { [id] = new() { progress = now - before } } } },
        });
    }
}
