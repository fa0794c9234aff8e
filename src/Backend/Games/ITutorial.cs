using Engine;

namespace Duzu.Backend.Games;

public interface ITutorial
{
    /// <summary>For the table of somebody who learns.</summary>
    ITableGuide Begin();
}

/// <summary>Arranges one game, and says what is explained in it.</summary>
public interface ITableGuide
{
    BaseSimulationRoom OpenRoom(IRoomMessenger messenger, IRoomHost host, Random random);
    /// <summary>Adds to what the player is told.</summary>
    void Complete(LocalGamePlayer player, string id, JSONNode mp);
}
