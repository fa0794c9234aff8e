namespace Duzu.Backend.Players;

/// <summary>
/// What a feature keeps for one player: its public fields, stored by their names under the name of the class, whatever folder that is in. To rename one of them
/// takes a migration.
/// </summary>
public abstract class PlayerState
{
    internal string Pid = "";
    internal long Version;
}

/// <summary>Keeps the features' states, with a row for each player and feature.</summary>
[Service]
public sealed class PlayerStates(Database database)
{
    /// <summary>What a feature has kept for a player, or a new state when there is nothing yet.</summary>
    public T Read<T>(string pid) where T : PlayerState, new()
    {
        var state = database.Query("SELECT state, version FROM playerStates WHERE pid = $pid AND name = $name", row =>
        {
            var kept = Records.Read<T>(row.GetString(0));
            kept.Version = row.GetInt64(1);
            return kept;
        }, ("$pid", pid), ("$name", typeof(T).Name)).FirstOrDefault() ?? new T();
        state.Pid = pid;
        return state;
    }

    /// <summary>Keeps a state; refuses one that was read before somebody else's change.</summary>
    public void Save(PlayerState state)
    {
        var saved = database.Execute(state.Version == 0
            ? "INSERT INTO playerStates (pid, name, version, state) VALUES ($pid, $name, 1, $state) ON CONFLICT DO NOTHING"
            : "UPDATE playerStates SET version = version + 1, state = $state WHERE pid = $pid AND name = $name AND version = $version",
            ("$pid", state.Pid), ("$name", state.GetType().Name), ("$version", state.Version), ("$state", Records.Write(state)));
        if (saved == 0) throw new InvalidOperationException($"{state.GetType().Name} of {state.Pid} has changed since it was read");
        state.Version++;
    }
}
