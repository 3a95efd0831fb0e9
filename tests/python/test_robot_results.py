def test_pictures_of_the_log_become_files(script):
    process = script("""
        import pathlib, zipfile
        import numpy, tarvik

        tarvik.init_logging()
        robot = tarvik.create_static_robot()
        robot.set_image(numpy.full((20, 30, 3), 7, numpy.uint8))
        robot.add_working_area_checkpoint("now")  # its picture is in the log
        pathlib.Path("notes.txt").write_text("hello")
        snapshot = robot.emit_image_logger_buffer(include_files=["notes.txt"])
        assert snapshot.add_image(numpy.zeros((5, 5, 3), numpy.uint8), "black.png").add_file("notes.txt") is snapshot
        names = zipfile.ZipFile(snapshot.snapshot_file()).namelist()
        assert names[-3:] == ["notes.txt", "black.png", "notes_1.txt"], names
        snapshot.save_locally(".")
        snapshot.close()
        assert not snapshot.snapshot_file().exists() and pathlib.Path("snapshot_0.zip").exists()
        assert robot.create_gif_from_buffer() is None
    """)
    assert process.returncode == 0, process.err


def test_a_script_receives_the_live_stream(script):
    process = script("""
        import http.server, pathlib, threading
        import numpy, tarvik
        from tarvik._core import StreamingConfig, TarvikConfig
        from tarvik.core.utils.file_utils import save_image
        from tarvik.core.utils.global_context import GlobalContext

        save_image("frame.png", numpy.full((20, 30, 3), 7, numpy.uint8))
        picture = pathlib.Path("frame.png").read_bytes()

        class Stream(http.server.BaseHTTPRequestHandler):
            def do_GET(self):
                self.send_response(200)
                self.end_headers()
                for _ in range(2):
                    self.wfile.write(b"--frame\\r\\nContent-Type: image/png\\r\\n\\r\\n" + picture + b"\\r\\n")
                self.wfile.write(b"--frame\\r\\n")

        server = http.server.HTTPServer(("127.0.0.1", 0), Stream)
        threading.Thread(target=server.serve_forever, daemon=True).start()
        streaming = StreamingConfig(ip_address="127.0.0.1", print_port=server.server_port)
        robot = tarvik.create_static_robot(global_context=GlobalContext.new(TarvikConfig(streaming=streaming)))
        assert f"127.0.0.1:{server.server_port}" in robot.streaming_url

        shapes, ended = [], threading.Event()
        stream = robot.get_video_stream_connector()
        stream.set_image_receive_callback(lambda screen: shapes.append(screen.shape))
        stream.set_end_reached_callback(ended.set)
        stream.start()
        assert ended.wait(20)
        assert shapes == [(20, 30, 3)] * 2 and stream.is_end_reached
    """)
    assert process.returncode == 0, process.err
