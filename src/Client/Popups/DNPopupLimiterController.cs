namespace Duzu;

public sealed class PopupLimiterEntry
{
    /// <summary>Games played: the first and the last number for which the popups stay away.</summary>
    public int min, max;
    public List<string> popups = [];
}

/// <summary>The server keeps some popups from opening by themselves until somebody has played for a while.</summary>
public sealed class DNPopupLimiterController : AbstractController<DNPopupLimiterController>
{
    private List<PopupLimiterEntry> entries_ = [];

    public void InitialiseData(JSONNode data) => entries_ = [.. data["popups"].Select(Records.Read<PopupLimiterEntry>)];

    public bool IsBlocked(int popup)
    {
        var games = UserController.GetCurrentUser()?.GamesPLayed ?? 0;
        return entries_.Exists(entry => entry.min <= games && games <= entry.max && entry.popups.Exists(name => POPUPS.Hash(name) == popup));
    }
}

public static partial class LoginSteps
{
    public static readonly bool PopupLimits = Extended.Add(answer => DNPopupLimiterController.Instance.InitialiseData(answer.dataNode["dNPopupLimiter"]));
}
