using Duzu.Backend;
using Microsoft.Extensions.DependencyInjection;

namespace Duzu.Tests;

internal static class Levels
{
    /// <summary>Brings the player to a level, as games would; nobody celebrates it.</summary>
    public static void Reach(BackendHost backend, int level)
    {
        DuzuCache.CelebratedLevel = level;
        backend.Database.Change(() => backend.Services.GetRequiredService<Purses>()
            .Add(DuzuCache.Pid, "game", xp: PlayerLevelsConfig.Shipped.GetMinXpForLevel(level)));
    }
}
