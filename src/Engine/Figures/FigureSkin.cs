namespace Vantry.Engine;

/// <summary>The pictures of a figure's parts, by bone and face. Skins are combined: a later one covers the parts that it has.</summary>
public sealed class FigureSkin
{
    private readonly Dictionary<(string Bone, string Face), Sprite> m_Parts = [];

    /// <summary>Takes all parts whose pictures begin with the name: "Elf/100101" has "Elf/100101/head/awake", "Elf/100101/legF" ...</summary>
    public FigureSkin(FigureData data, params ReadOnlySpan<string> names)
    {
        foreach (string name in names)
        {
            foreach (var bone in data.Bones)
            {
                foreach (string face in (ReadOnlySpan<string>)["", "awake", "happy", "asleep"])
                {
                    if (Sprites.Find(face == "" ? $"{name}/{bone.Name}" : $"{name}/{bone.Name}/{face}") is { } part)
                    {
                        m_Parts[(bone.Name, face)] = part;
                    }
                }
            }
        }
    }

    public bool IsEmpty => m_Parts.Count == 0;

    internal Sprite? PartOf(string bone, string face) => m_Parts.GetValueOrDefault((bone, face)) ?? m_Parts.GetValueOrDefault((bone, ""));
}
