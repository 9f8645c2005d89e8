/*
 * Encodes a stereo sound into an Ogg Vorbis file in memory. Samples go through the analysis in
 * portions, which turns them into blocks, the blocks into packets, and the packets into pages that
 * Append adds to the file. The three header packets must come first.
 */
#include "packer/sounds/Vorbis.h"
#include "packer/sounds/Instrument.h"
#include <algorithm>
#include <vorbis/vorbisenc.h>

namespace
{
// The library's states must be cleared in the reverse order of their creation.
template <class T, auto Clear> struct State : T
{
    State() : T{} {}
    // A copy would clear the same memory a second time.
    State(const State &) = delete;
    ~State() { Clear(this); }
};
}

static void Append(Bytes &file, const ogg_page &page)
{
    file.insert(file.end(), page.header, page.header + page.header_len);
    file.insert(file.end(), page.body, page.body + page.body_len);
}

Bytes EncodeVorbis(const Stereo &sound, float quality)
{
    State<vorbis_info, vorbis_info_clear> info;
    vorbis_info_init(&info);
    // Anything but zero means failure. The states made so far are cleared as the exception leaves.
    if(vorbis_encode_init_vbr(&info, 2, long(sampleRate), quality))
        Refuse("the encoder refuses its settings");
    State<vorbis_comment, vorbis_comment_clear> comment;
    vorbis_comment_init(&comment);
    State<vorbis_dsp_state, vorbis_dsp_clear> analysis;
    vorbis_analysis_init(&analysis, &info);
    State<vorbis_block, vorbis_block_clear> block;
    vorbis_block_init(&analysis, &block);
    State<ogg_stream_state, ogg_stream_clear> stream;
    ogg_stream_init(&stream, 1);

    Bytes file;
    ogg_page page;
    ogg_packet headers[3], packet;
    vorbis_analysis_headerout(&analysis, &comment, &headers[0], &headers[1], &headers[2]);
    for(ogg_packet &header : headers)
        ogg_stream_packetin(&stream, &header);
    while(ogg_stream_flush(&stream, &page)) // the sound begins on a page of its own
        Append(file, page);

    constexpr std::size_t portion = 4096;
    // The loop ends with the page that is marked as the last, not with the last sample. A sound of
    // 10000 samples goes in as 4096, 4096, 1808 and then 0; the 0 tells the library to finish the
    // stream.
    for(std::size_t place = 0; !ogg_page_eos(&page); place += portion)
    {
        const std::size_t count = place < sound.size() ? std::min(portion, sound.size() - place) : 0; // none: that was all
        float **channels = vorbis_analysis_buffer(&analysis, portion);
        for(std::size_t i = 0; i < count; ++i)
            for(int side = 0; side < 2; ++side)
                channels[side][i] = sound[place + i][side];
        vorbis_analysis_wrote(&analysis, int(count));
        // The library holds samples back until they fill a block, so a portion may yield no block
        // or several.
        while(vorbis_analysis_blockout(&analysis, &block) == 1)
        {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            while(vorbis_bitrate_flushpacket(&analysis, &packet))
                ogg_stream_packetin(&stream, &packet);
        }
        while(ogg_stream_pageout(&stream, &page))
            Append(file, page);
    }
    return file;
}
