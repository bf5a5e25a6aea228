namespace Vantry.Game;

/// <summary>The elves that the player has chosen, on small stages side by side. A tap on one removes it.</summary>
internal sealed class ElfPodium() : UINode("Podium")
{
    private const float c_Front = 408;
    private const float c_Behind = 300;
    private const float c_Tall = 186;
    private const float c_Small = 160;
    private const float c_Step = 134;
    private const float c_Width = 700;

    /// <param name="species">The figure on each stage; null for a free one.</param>
    /// <param name="release">Called with the index of a tapped elf.</param>
    /// <param name="isInOrder">Whether the stages are numbered.</param>
    public void Show(IReadOnlyList<string?> species, Action<int> release, bool isInOrder = false)
    {
        this.DestroyChildren();
        // Every second elf stands further back, and is drawn first.
        foreach (int place in Enumerable.Range(0, species.Count).OrderBy(static place => place % 2 == 0))
        {
            bool isFront = place % 2 == 0;
            float x = 375 + (place - (species.Count - 1) / 2f) * Math.Min(c_Step, c_Width / species.Count);
            float y = isFront ? c_Front : c_Behind;
            float height = isFront ? c_Tall : c_Small;
            this.With(Ui.Plinth(isFront ? 150 : 130, 1).Mid(x, y));
            if (species[place] is { } elf)
            {
                this.With(new ElfView(elf, ElfBody.Idle, height).Stand(x, y), new Button($"BtnUnselect{place}").OnClicked(() => release(place)).Put(x - 62, y - height, 124, height + 16)
                    .With(new Surface("Release", Surfaces.Close, 4) { LocalScale = new Vector3(0.6f) }.Sized(60).At(1, 1, 6, -2)));
            }
            else
            {
                Add(new Surface("Plus", Surfaces.Plus, 4).Sized(46, 46).Mid(x, y - 62)).Afloat(5);
            }

            if (isInOrder)
            {
                Add(Ui.Shout($"{place + 1}", 26, Theme.Calm.Dark(0.5f)).Put(x - 40, y + 6, 80, 34));
            }
        }
    }
}
