namespace Vantry.Game;

/// <summary>The elves that the player has chosen, on small stages side by side. A tap on one removes it.</summary>
public sealed class ElfPodium() : UINode("Podium")
{
    private const float c_FrontY = 408;
    private const float c_BackY = 300;
    private const float c_FrontHeight = 186;
    private const float c_BackHeight = 160;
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
            float y = isFront ? c_FrontY : c_BackY;
            float height = isFront ? c_FrontHeight : c_BackHeight;
            this.With(Ui.Plinth(isFront ? 150 : 130, 1).CenteredAt(x, y));
            if (species[place] is { } elf)
            {
                this.With(
                    new ElfView(elf, ElfBody.Idle, height).StandingAt(x, y),
                    new Button($"BtnUnselect{place}")
                        .OnClicked(() => release(place))
                        .FromTopLeft(x - 62, y - height, 124, height + 16)
                        .With(
                            new Surface("Release", Surfaces.Close, 4) { LocalScale = new Vector3(0.6f) }
                                .Sized(60)
                                .AtAnchor(1, 1, 6, -2)
                        )
                );
            }
            else
            {
                Add(new Surface("Plus", Surfaces.Plus, 4).Sized(46, 46).CenteredAt(x, y - 62)).Bobbing(5);
            }

            if (isInOrder)
            {
                Add(Ui.OutlinedText($"{place + 1}", 26, Theme.Calm.Darken(0.5f)).FromTopLeft(x - 40, y + 6, 80, 34));
            }
        }
    }
}
