namespace Vantry.Engine;

/// <summary>The pictures of a figure's parts, by bone and face.</summary>
public sealed class FigureSkin
{
    private readonly Sprite?[] m_Parts;
    private readonly int m_Faces;

    /// <summary>
    /// Takes all pictures whose names begin with one of the given ones: "Elf/1001" has "Elf/1001/head/awake", "Elf/1001/legF" and so on. Where several skins
    /// have the same part, the last one counts.
    /// </summary>
    public FigureSkin(FigureData data, params ReadOnlySpan<string> names)
    {
        m_Faces = data.Faces.Length;
        m_Parts = new Sprite?[data.Bones.Length * m_Faces];
        foreach (string name in names)
        {
            for (int i = 0; i < m_Parts.Length; i++)
            {
                string bone = data.Bones[i / m_Faces].Name;
                string face = data.Faces[i % m_Faces];
                m_Parts[i] = Sprites.Find(face == "" ? $"{name}/{bone}" : $"{name}/{bone}/{face}") ?? m_Parts[i];
            }
        }
    }

    /// <summary>Counts all pictures as used, because the figure may show any of its faces soon.</summary>
    internal void MarkUsed() => Array.ForEach(m_Parts, static part => part?.MarkUsed());

    /// <summary>A part that has no picture for this face keeps its usual one.</summary>
    internal Sprite? PartOf(int bone, int face) => m_Parts[bone * m_Faces + face] ?? m_Parts[bone * m_Faces];
}
