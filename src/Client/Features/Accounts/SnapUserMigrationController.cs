namespace Duzu;

/// <summary>Whether the player can take along what they had in the earlier version of the game.</summary>
public sealed class SnapUserMigrationController : AbstractController<SnapUserMigrationController>
{
    /// <summary>Null when there is nothing to take along.</summary>
    public int? AttemptsLeft { get; private set; }

    public void ParseMigrationData(JSONNode data) => AttemptsLeft = data.Has("attemptsLeft") ? data["attemptsLeft"].Int : null;

    internal void PortCallback(SnapPortResponse answer) => AttemptsLeft = answer.returnCode == SnapPortStatus.SUCCESS ? null : answer.attemptsLeft;
}

public static partial class LoginSteps
{
    public static readonly bool EarlierGame = Login.Add(answer => SnapUserMigrationController.Instance.ParseMigrationData(answer.user.Node["snapPortData"]));
}
