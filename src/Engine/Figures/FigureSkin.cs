namespace Vantry.Engine;

/// <summary>The pictures of a figure's parts, by bone and face.</summary>
public sealed class FigureSkin
{
    private readonly Sprite?[] m_Parts;
    private readonly int m_Faces;

    /// <summary>
    /// Takes all parts whose pictures begin with one of the names: "Elf/1001" has "Elf/1001/head/awake", "Elf/1001/legF" ... Skins are combined:
    /// a later one covers the parts that it has.
    /// </summary>
    public FigureSkin(FigureData data, params ReadOnlySpan<string> names)
    {
        m_Faces = data.Faces.Length;
        m_Parts = new Sprite?[data.Bones.Length * m_Faces];
        foreach (string name in names)
        {
            for (int i = 0; i < m_Parts.Length; i++)
            {
                string bone = data.Bones[i / m_Faces].Name, face = data.Faces[i % m_Faces];
                m_Parts[i] = Sprites.Find(face == "" ? $"{name}/{bone}" : $"{name}/{bone}/{face}") ?? m_Parts[i];
            }
        }
    }

    public bool IsEmpty => m_Parts.All(static part => part == null);

    /// <summary>The figure may make any face soon.</summary>
    internal void Keep() => Array.ForEach(m_Parts, static part => part?.Keep());

    /// <summary>A part without a picture for this face keeps the one that it always has.</summary>
    internal Sprite? PartOf(int bone, int face) => m_Parts[bone * m_Faces + face] ?? m_Parts[bone * m_Faces];
}
