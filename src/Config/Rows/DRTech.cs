namespace Vantry.Config;

public sealed partial class DRTechDef
{
    private int m_MaxLevel;

    public string Name => ConfigEnv.Text(KeyName);
    public string Desc => ConfigEnv.Text(KeyDesc);

    /// <summary>The highest level that can be studied, without a gap before it.</summary>
    public int MaxLevel
    {
        get
        {
            if (m_MaxLevel == 0)
            {
                m_MaxLevel = 1;
                while (ConfigEnv.Tables()?.DTTechTree.Get(TechID, m_MaxLevel + 1) != null)
                {
                    m_MaxLevel++;
                }
            }

            return m_MaxLevel;
        }
    }
}

/// <summary>The id of a level is the id of the technology times a hundred, plus the level.</summary>
public sealed partial class DTTechTree
{
    public DRTechTree? Get(int techId, int level) => GetOrDefault(TechIdAndLevelToId(techId, level));

    public static int TechIdAndLevelToId(int techId, int level) => techId * 100 + level;

    public static void IdToTechIdAndLevel(int id, out int techId, out int level)
    {
        techId = id / 100;
        level = id % 100;
    }
}
