/*
 * Shows the season points of a move as a number at the player's seat. PassAtTheTable, registered
 * at login, gets them with the server's feature data and runs an ActionShowPassTrail in the next
 * frame. That action creates the TokkaraPassTrail, which removes itself after its time.
 */
namespace Duzu;

/// <summary>Season points that a move has earned, at the player's seat.</summary>
public sealed class TokkaraPassTrail : Component
{
    private const float Time = 2;

    [Bound] private Label Points = null!;

    public void Init(int count, Frame seat)
    {
        Points.Text = $"+{count}";
        // The position is taken once; the trail doesn't follow the seat.
        Frame.Position = seat.Position;
        Schedule(Object.Destroy, Time);
    }
}

/// <summary>After the move itself has been seen.</summary>
public sealed class ActionShowPassTrail : BoardAction
{
    private int points_;

    public static ActionShowPassTrail Create(int points) => new() { points_ = points };
    public override bool IsQueueable() => true;
    public override bool IsExecutable() => HasBoard;
    protected override bool EndsWithReset => true;

    public override void Start()
    {
        if (Seat(MyIndex) is { } seat) Views.Create<TokkaraPassTrail>("Board/PassTrail", PersistentComponent!.WorldCanvas).Init(points_, seat.ProfilePicComponent.Frame);
        // Completes at once, with or without a seat, so the action doesn't last as long as the
        // trail it leaves behind.
        OnComplete();
    }
}

/// <summary>What the table says of the season.</summary>
public sealed class PassAtTheTable : IGameFeatureDataHandler
{
    public string FeatureKey => PassPointsNews.Key;
    public string GetRoomJoinFeaturePayloadData(Type sourcePayloadType) => "";

    public void HandleServerFeatureData(JSONNode featureData, Type sourcePacketType)
    {
        // Entries of 3 and 2 show as "+5"; an empty list sums to 0 and shows nothing.
        var points = featureData.Sum(earned => earned.Int);
        if (points > 0 && TokkaraPassController.Instance.IsTokkaraPassRunning() && TokkaraPassController.Instance.IsTokkaraPassUnlocked()) ActionController.Instance.RunActionInNextFrame(ActionShowPassTrail.Create(points));
    }
}

public static partial class LoginSteps
{
    public static readonly bool PassAtTheTable = Login.Add(_ => GameController.Instance.FeatureData.Register(new PassAtTheTable()));
}
