/*
 * Puts a device into a variant of an experiment by hashing its id, and remembers the result while
 * the process runs. The same id and experiment give the same variant at the next start, as long as
 * the variant count stays.
 */
using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Duzu;

public enum ClientExperimentNames { DUZU_IOS_ATT_CONSENT }

/// <summary>Experiments that need no server: the device's id decides.</summary>
public static class ClientSideExperimentController
{
    private static readonly Dictionary<ClientExperimentNames, int> variantCounts_ = new() { [ClientExperimentNames.DUZU_IOS_ATT_CONSENT] = 4 };
    private static readonly Dictionary<ClientExperimentNames, int> variants_ = [];

    /// <summary>1 to the number of variants; 0 for an experiment that has none.</summary>
    public static int GetVariantForExperiment(ClientExperimentNames experimentName)
    {
        if (variants_.TryGetValue(experimentName, out var variant)) return variant;
        return variantCounts_.ContainsKey(experimentName) ? variants_[experimentName] = varCalculator(experimentName) + 1 : 0;
    }

    public static int varCalculator(ClientExperimentNames experimentName)
    {
        // The experiment's name is hashed too, so one device can get different variants in
        // different experiments. If the first four bytes read as 10, 10 % 4 is 2, and the caller
        // makes that variant 3.
        var hash = SHA1.HashData(Encoding.UTF8.GetBytes(DuzuCache.Duid + experimentName));
        return (int)(BinaryPrimitives.ReadUInt32BigEndian(hash) % (uint)variantCounts_[experimentName]);
    }
}
